/*
 * Keeps a material's named values in one short list and makes the materials that users share.
 * Setters go through Take, which adds an entry where there is none; getters go through FindValue
 * and fall back to a default. Material::Find answers from its own table first, then tries the
 * built-in recipes, then reads an XML file, which may call Find again for its base. A texture set
 * by name stays a mere name until GetTexture is called while there is a device.
 */
#include "engine/draw/material.h"

#include <map>

#include <pugixml.hpp>

#include "engine/core/log.h"
#include "engine/data/parse.h"
#include "engine/data/resources.h"

namespace engine {

Material::Material(std::string shader) : m_Shader(std::move(shader)) {}

const Material::Value *Material::FindValue(std::string_view name) const
{
	for(const Value &value : m_Values)
		if(value.name == name)
			return &value;
	return nullptr;
}

// An entry that exists is returned as it is, whatever its kind: the kind given here counts only
// for a new one. The reference points into the vector, so use it before the next Take, which may
// add an entry and move the others.
Material::Value &Material::Take(std::string_view name, Value::Kind kind)
{
	for(Value &value : m_Values)
		if(value.name == name)
			return value;
	// Textures start at scale 1 and offset 0, the rest at ones in all four parts, to match what
	// GetVector answers for a name never set.
	Vec4 start = kind == Value::IsTexture ? Vec4(1, 1, 0, 0) : Vec4(1);
	return m_Values.emplace_back(Value{std::string(name), start, {}, {}, kind});
}

Color Material::GetColor(std::string_view name) const
{
	const Value *value = FindValue(name);
	return value ? Color{value->value.x, value->value.y, value->value.z, value->value.w} : Color{};
}

float Material::GetNumber(std::string_view name) const
{
	const Value *value = FindValue(name);
	return value ? value->value.x : 0;
}

Ref<Texture> Material::GetTexture(std::string_view name) const
{
	const Value *value = FindValue(name);
	if(!value)
		return {};
	// The exchange empties the name, so the lookup happens once, even if it finds nothing. Without
	// a device the name is kept and a later call tries again. Both fields are mutable because this
	// happens in a const getter.
	if(!value->textureName.empty() && Device::Get())
		value->texture = FindTexture(std::exchange(value->textureName, {}));
	return value->texture;
}

Vec4 Material::GetVector(std::string_view name) const
{
	// "_MainTex_ST" loses its last three letters and finds the entry "_MainTex", whose four
	// numbers are the scale in x and y and the offset in z and w.
	constexpr std::string_view kPlacing = "_ST";
	bool placing = name.ends_with(kPlacing);
	const Value *value = FindValue(placing ? name.substr(0, name.size() - kPlacing.size()) : name);
	return value ? value->value : placing ? Vec4(1, 1, 0, 0) : Vec4(1);
}

void Material::SetColor(std::string_view name, Color color)
{
	Take(name, Value::IsColor).value = {color.r, color.g, color.b, color.a};
}

// The number fills all four parts: GetNumber reads the first, and GetVector gives the same number
// in each.
void Material::SetNumber(std::string_view name, float number) { Take(name, Value::IsNumber).value = Vec4(number); }

void Material::SetTexture(std::string_view name, Ref<Texture> texture)
{
	Value &value = Take(name, Value::IsTexture);
	value.texture = std::move(texture);
	// A name still waiting here would make the next GetTexture replace the texture just handed in.
	value.textureName.clear();
}

void Material::SetTexture(std::string_view name, std::string_view texture)
{
	Value &value = Take(name, Value::IsTexture);
	// The old texture goes at once, so that GetTexture does not return it while the new name waits
	// for a device. Scale and offset stay.
	value.texture.reset();
	value.textureName = texture;
}

void Material::SetTextureScale(std::string_view name, Vec2 scale)
{
	Vec4 &value = Take(name, Value::IsTexture).value;
	// Only the first half changes; SetTextureOffset does the same for the second, so the two can
	// be called in either order.
	value = {scale, value.z, value.w};
}

void Material::SetTextureOffset(std::string_view name, Vec2 offset)
{
	Vec4 &value = Take(name, Value::IsTexture).value;
	value = {value.x, value.y, offset};
}

// --- Ready ones

namespace {

// Depth is still tested, so solid things in front hide these, but it is not written, so they do
// not cut holes into what is drawn behind them later.
Ref<Material> MakeUnlit(Blend blend)
{
	auto material = std::make_shared<Material>("unlit");
	material->blend = blend;
	material->cull = Cull::None;
	material->queue = Queue::Transparent;
	material->depthWrite = false;
	return material;
}

// None for any other name, which is what sends Find on to the files.
Ref<Material> MakeReady(std::string_view name)
{
	Ref<Material> material;
	if(name == "White")
		material = std::make_shared<Material>("lit");
	else if(name == "Sprite")
		material = MakeUnlit(Blend::Alpha);
	else if(name == "Text")
		material = MakeUnlit(Blend::Premultiplied);
	else if(name == "Glow")
		material = MakeUnlit(Blend::Additive);
	else if(name == "Lamplight") {
		material = MakeUnlit(Blend::Additive);
		material->SetTexture("_MainTex", std::string_view("soft"));
		material->SetNumber("_Lamps", 1);
	}
	if(material)
		material->name = name;
	return material;
}

} // namespace

// --- Packaged ones

namespace {

struct Choice {
	const char *name;
	int value;
};

// The value of the named attribute among the choices; the present one when there is no such attribute.
template<class T>
void ReadChoice(const pugi::xml_node &node, const char *attribute, std::initializer_list<Choice> choices, T &value,
                const std::string &path)
{
	pugi::xml_attribute text = node.attribute(attribute);
	if(!text)
		return;
	for(const Choice &choice : choices)
		if(text.as_string() == std::string_view(choice.name)) {
			value = T(choice.value);
			return;
		}
	// The value keeps what it had, from the base or the defaults, and loading goes on.
	LogError(path + ": " + attribute + " cannot be \"" + text.as_string() + "\"");
}

// Each setting falls back to what the material already holds, so a file need name only those in
// which it differs from its base.
void ReadSettings(Material &material, const pugi::xml_node &node, const std::string &path)
{
	ReadChoice(node, "blend",
	           {{"none", int(Blend::None)},
	            {"alpha", int(Blend::Alpha)},
	            {"premultiplied", int(Blend::Premultiplied)},
	            {"additive", int(Blend::Additive)},
	            {"multiply", int(Blend::Multiply)}},
	           material.blend, path);
	ReadChoice(node, "cull", {{"none", int(Cull::None)}, {"back", int(Cull::Back)}, {"front", int(Cull::Front)}}, material.cull,
	           path);
	ReadChoice(node, "queue",
	           {{"opaque", int(Queue::Opaque)},
	            {"sea", int(Queue::Sea)},
	            {"sky", int(Queue::Sky)},
	            {"transparent", int(Queue::Transparent)},
	            {"overlay", int(Queue::Overlay)}},
	           material.queue, path);
	material.depthTest = node.attribute("depthTest").as_bool(material.depthTest);
	material.depthWrite = node.attribute("depthWrite").as_bool(material.depthWrite);
}

void ReadValue(Material &material, std::string_view kind, const char *name, const char *text, const std::string &path)
{
	if(kind == "number") {
		material.SetNumber(name, std::strtof(text, nullptr));
	} else if(kind == "texture") {
		material.SetTexture(name, std::string_view(text));
	} else if(kind == "color") {
		Color color;
		if(!ParseColor(text, color))
			LogError(path + ": " + name + " is no colour like #1c5b74 or #1c5b74ff: " + text);
		material.SetColor(name, color);
	} else {
		LogError(path + ": a material has no <" + std::string(kind) + ">");
	}
}

// The order matters: the base is copied first, then shader, settings and values are laid over it.
// Being a copy, the new material can change without touching its base, though textures already
// looked up are shared.
Ref<Material> ReadMaterial(const std::string &path)
{
	const std::string file = ResourcePath(path + ".xml");
	pugi::xml_document document;
	pugi::xml_parse_result result = document.load_file(file.c_str());
	pugi::xml_node node = document.child("material");
	if(!result || !node) {
		LogError("No material in " + file + ": " + result.description());
		return {};
	}
	// Without a base, or when it cannot be found, the material starts from the class defaults with
	// the shader "lit".
	Ref<Material> base = node.attribute("base") ? Material::Find(node.attribute("base").as_string()) : nullptr;
	auto material = base ? std::make_shared<Material>(*base) : std::make_shared<Material>();
	// "Ocean/Materials/Light/Sea_Day" becomes "Sea_Day". Without a slash rfind gives npos, which
	// plus 1 wraps to 0, and the whole path is the name. This also replaces the name copied from
	// the base.
	material->name = path.substr(path.rfind('/') + 1);
	if(node.attribute("shader"))
		material->SetShader(node.attribute("shader").as_string());
	ReadSettings(*material, node, file);
	// The element gives the kind and each of its attributes one value, so a single color element
	// with two attributes sets two colours.
	for(const pugi::xml_node &values : node.children())
		for(const pugi::xml_attribute &value : values.attributes())
			ReadValue(*material, values.name(), value.name(), value.as_string(), file);
	return material;
}

} // namespace

Ref<Material> Material::Find(std::string_view path)
{
	static std::map<std::string, Ref<Material>, std::less<>> known;
	if(auto found = known.find(path); found != known.end())
		return found->second;
	Ref<Material> material = MakeReady(path);
	if(!material)
		material = ReadMaterial(std::string(path));
	// A failure is stored too, as none, so a missing file is read and logged once and not at every
	// call. Whoever changes the material returned changes it for all who hold it.
	return known.emplace(path, material).first->second;
}

} // namespace engine
