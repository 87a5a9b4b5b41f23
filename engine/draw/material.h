#pragma once
// How a surface looks: a shader and its named colours, numbers and textures. Materials are
// shared by all that use them; a renderer that wants to differ takes its own (renderer.h).
//
// Packaged materials are files under content/: "Ocean/Materials/Light/Sea_Day" is
// content/Ocean/Materials/Light/Sea_Day.xml:
//
//     <material shader="sea" base="Ocean/Materials/Base">
//         <color _DeepColor="#0b3a52" _ShallowColor="#2fa6a3ff"/>
//         <number _FoamStr="9"/>
//         <texture _MainTex="noise"/>
//     </material>
//
// Shaders (shaders.cpp tells which values each reads):
//     lit       sun, shadow, sky light and points of light on vertex colour x _Color x _MainTex
//     unlit     vertex colour x _Color x _MainTex: sprites, particles, lines, markers
//     sea, sky  what their names say
//     foam, waterline, plume   on the water, around a hull, and smoke along a line
//     glare, distort   light that fades towards the water; what bends all behind it: hot air, shock waves
//     flag      lit cloth that waves by _WaveSpeed and _WaveStrength

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/device.h"

namespace engine {

// The order in which a camera draws. Opaque things go front to back, the sea and the sky
// fill what they left, transparent ones follow by sorting layer, order and distance.
enum class Queue { Opaque, Sea, Sky, Transparent, Overlay };

class Material {
public:
	explicit Material(std::string shader = "lit");
	// The packaged one of that path, the same for everybody; none, and a line in the log, when it
	// is missing. No file need "White" (lit), "Sprite" (transparent), "Glow" (additive), "Lamplight" (by night), "Text".
	static Ref<Material> Find(std::string_view path);

	std::string name;
	Blend blend = Blend::None;
	Cull cull = Cull::Back;
	Queue queue = Queue::Opaque;
	bool depthTest = true;
	bool depthWrite = true;

	// --- Named values, "_Color" and "_MainTex" unless said otherwise. One never set reads white, 0 or none.
	Color GetColor(std::string_view name = "_Color") const;
	float GetNumber(std::string_view name) const;
	Ref<Texture> GetTexture(std::string_view name = "_MainTex") const;
	Vec4 GetVector(std::string_view name) const; // a colour, or a texture's scale and offset as "_MainTex_ST"
	void SetColor(std::string_view name, Color color);
	void SetColor(Color color) { SetColor("_Color", color); }
	void SetNumber(std::string_view name, float number);
	void SetTexture(std::string_view name, Ref<Texture> texture);
	void SetTexture(Ref<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }
	void SetTexture(std::string_view name, std::string_view texture); // by its name, looked up when it is first needed
	void SetTextureScale(std::string_view name, Vec2 scale);
	void SetTextureOffset(std::string_view name, Vec2 offset);

	const std::string &GetShader() const { return m_Shader; }
	void SetShader(std::string shader) { m_Shader = std::move(shader); }

private:
	friend class DrawList;
	struct Value {
		std::string name;
		Vec4 value{1}; // a colour, a number, or a texture's scale and offset
		mutable Ref<Texture> texture;
		mutable std::string textureName; // until it is looked up
		enum Kind { IsColor, IsNumber, IsTexture } kind;
	};
	const Value *FindValue(std::string_view name) const;
	Value &Take(std::string_view name, Value::Kind kind);

	std::string m_Shader;
	std::vector<Value> m_Values;
};

// A texture by name: those the engine makes itself ("white", "soft", "disc", "ring", "puff", "noise", "flames",
// "foam", "patch", "wake", "crest", "cloud", "bank", "waves"), and whatever a finder knows, as the interface
// does for its sprites.
Ref<Texture> FindTexture(std::string_view name);
using TextureFinder = Ref<Texture> (*)(std::string_view name);
void AddTextureFinder(TextureFinder finder);

} // namespace engine
