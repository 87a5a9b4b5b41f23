/*
 * Builds trees of objects from XML. Parsed files stay in s_Files, and AllHanging sorts those of
 * scenes by the place where they hang. Each entry point runs a Builder, which creates objects
 * asleep, sets their values from attributes and only notes down links, since a target may not
 * exist yet. Finish then resolves the links and wakes the roots, in that order. Faults are thrown
 * as exceptions and logged: FillScene goes on with the next file, the other builds return an empty
 * object.
 */
#include "engine/tree/tree.h"

#include <algorithm>
#include <deque>
#include <stdexcept>
#include <unordered_map>

#include <pugixml.hpp>

#include "engine/core/layers.h"
#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/core/world.h"
#include "engine/data/format.h"
#include "engine/data/parse.h"
#include "engine/data/resources.h"
#include "engine/tree/text_value.h"
#include "engine/ui/layout_rect.h"

namespace engine {
namespace {

struct TreeError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Has to stay where it was parsed: a short string keeps its letters inside the string object, so
// moving a File could leave the nodes pointing at the old place.
struct File {
	std::string source;
	std::string text; // the nodes point into it
	pugi::xml_document document;
};

// Holds pointers so that growth of the map leaves each File at its address; Hanging and Builder
// keep such addresses and nodes.
std::unordered_map<std::string, std::unique_ptr<File>> s_Files;

std::unique_ptr<File> Parse(std::string text, std::string_view source)
{
	auto file = std::make_unique<File>();
	file->source = source;
	file->text = std::move(text);
	// With these flags comments and blank text make no nodes, so the loops over children do not
	// take them for components. Escapes such as &lt; must be asked for, as the minimal set leaves
	// them alone.
	pugi::xml_parse_result result =
	        file->document.load_buffer_inplace(file->text.data(), file->text.size(), pugi::parse_minimal | pugi::parse_escapes);
	if(!result)
		throw TreeError(file->source + ": " + result.description() + " at character " + std::to_string(result.offset));
	return file;
}

File &Open(const std::string &resource)
{
	// When Parse throws, the entry stays behind empty, and the next call tries again.
	std::unique_ptr<File> &file = s_Files[resource];
	if(!file)
		file = Parse(ReadResource(resource), resource);
	return *file;
}

// A word of up to eight letters as one number, so that a switch tells attributes apart; 0 for a longer one.
constexpr uint64_t Word(const char *text)
{
	uint64_t word = 0;
	int letters = 0;
	// Each letter moves the earlier ones up by eight bits: "tag" becomes 0x746167. "position" just
	// fits; a ninth letter gives 0, which equals none of the words compared here.
	for(; *text && letters < 8; text++, letters++)
		word = word << 8 | uint8_t(*text);
	return *text ? 0 : word;
}

// The fields of a class by all spellings that a layout may use: as it is, with the first letter
// small, or without "m_". Kept, since they are looked up for every attribute of every element.
class FieldNames {
public:
	static const FieldNames &Of(const RecordType &record)
	{
		// Keyed by the address of the record, and the entries point at its fields, so a record has
		// to live and keep its fields in place as long as the program uses them.
		static std::unordered_map<const RecordType *, FieldNames> known;
		FieldNames &names = known[&record];
		if(names.m_Fields.empty())
			names.Fill(record);
		return names;
	}

	const Field *Find(std::string_view name) const
	{
		auto it = m_Fields.find(name);
		return it == m_Fields.end() ? nullptr : it->second;
	}

private:
	void Fill(const RecordType &record)
	{
		for(const Field &field : record.fields) {
			std::string_view bare = field.name;
			if(bare.starts_with("m_"))
				bare.remove_prefix(2);
			std::string small(bare);
			small[0] = char(std::tolower(small[0]));
			// m_Capacity is entered as "m_Capacity", "Capacity" and "capacity". emplace keeps what
			// is there, so of two fields that share a spelling the earlier one wins.
			for(const std::string &spelling : {std::string(field.name), std::string(bare), small})
				m_Fields.emplace(spelling, &field);
		}
	}
	TextMap<const Field *> m_Fields;
};

// What is written on an object about its making.
struct Making {
	pugi::xml_attribute repeat, count, use, order;

	// One walk: every object of every layout is asked.
	explicit Making(pugi::xml_node node)
	{
		for(pugi::xml_attribute each = node.first_attribute(); each; each = each.next_attribute()) {
			uint64_t word = Word(each.name());
			if(word == Word("repeat"))
				repeat = each;
			else if(word == Word("count"))
				count = each;
			else if(word == Word("use"))
				use = each;
			else if(word == Word("order"))
				order = each;
		}
	}
};

class Builder {
public:
	// Another file begins; a fault may have left the last one half built.
	void SetFile(File &file)
	{
		m_File = &file;
		// Links and orders are kept: links are resolved after the last file, and Sort compares
		// objects of this file with those of earlier ones.
		m_Variables.clear();
		m_Inserts.clear();
	}

	// `node` may repeat; every object is asleep, or below one that is.
	void Build(pugi::xml_node node, Object *parent, std::vector<Object *> *made = nullptr)
	{
		Making making(node);
		if(!making.repeat) {
			BuildOne(node, making, parent, made);
			return;
		}
		const char *counter = making.count ? making.count.value() : "i";
		int count = 0;
		// The number may itself hold a placeholder, such as a parameter of the card. Zero or less
		// makes no object.
		std::string text = Fill(making.repeat.value());
		if(!ParseNumber(text, count))
			Fail(node, "repeat is no number: '" + text + "'");
		// Expand searches from the back, so this counter hides an outer one of the same name until
		// it is popped.
		m_Variables.emplace_back(counter, "");
		for(int i = 0; i < count; i++) {
			m_Variables.back().second = std::to_string(i);
			BuildOne(node, making, parent, made);
		}
		m_Variables.pop_back();
	}

	Object *BuildCard(std::string_view card, Object *parent, const TreeParameters &parameters)
	{
		// Without a using element BuildUsed takes its parameters from here, and refuses those that
		// the card does not declare.
		m_Variables = parameters;
		return BuildUsed(card, {}, parent);
	}

	void ApplyCard(std::string_view card, Object &object) { BuildUsed(card, {}, nullptr, &object); }

	// A component, new or with other values, or <at> with what is written for an object below.
	void Change(pugi::xml_node node, Object &object)
	{
		if(std::string_view(node.name()) == "at") {
			Object *target = object.TryFind(Fill(node.attribute("path").value())).get();
			if(!target)
				Fail(node, "'" + object.GetName() + "' has no '" + node.attribute("path").value() + "'");
			SetObject(node, *target, nullptr);
			Override(node, *target, true);
			return;
		}
		const ComponentType &type = FindType(node);
		// A component that is there already is changed, not doubled. BuildInside differs: there
		// each element adds a new one.
		Component *known = object.Get(type.name);
		SetComponent(node, known ? *known : *object.Add(type));
	}

	// Behind the last sibling whose order is not higher.
	void Sort(Object &object)
	{
		Obj parent = object.GetParent();
		std::vector<Obj> siblings = parent ? parent->Children() : object.GetScene()->Roots();
		// Moves up past higher orders only, so equal ones keep the order in which they were built.
		// With siblings of order 0, 40, 50 and this one of 40 at index 3, it passes the 50 and
		// stops at 2.
		int place = object.GetSiblingIndex(); // its file's later roots follow it
		while(place > 0 && OrderOf(*siblings[size_t(place - 1)]) > OrderOf(object))
			place--;
		object.SetSiblingIndex(place);
	}

	void ResolveLinks()
	{
		for(const Link &link : m_Links) {
			// The value points into the component, which may have been destroyed with a half-built
			// object. An empty handle leaves the target null, so nothing is written through that
			// pointer.
			Object *target = link.component ? FindLinked(link.component->GetObject(), link.path) : nullptr;
			if(!target) {
				LogError(link.source + ": no object '" + link.path + "' to link to");
				continue;
			}
			if(link.type->kind == ValueKind::ObjectLink) {
				*static_cast<Obj *>(link.value) = target;
				continue;
			}
			bool fits = false;
			// The first component that the field accepts wins; later ones are not tried.
			for(Component *component : target->Components())
				if(!fits && link.type->setComponent(link.value, component))
					fits = true;
			if(!fits)
				LogError(link.source + ": '" + link.path + "' has no component of the class that the field takes");
		}
		m_Links.clear();
	}

private:
	// A link that waits for ResolveLinks. Until then `value`, a field or an entry of a list, must
	// not move. The path and source are copies, since the document may be gone by then.
	struct Link {
		Handle<Component> component;
		const ValueType *type;
		void *value;
		std::string path, source;
	};
	struct Insert { // what a using element puts into the card
		pugi::xml_node node;
		File *file;
		TreeParameters variables;
		// Tells BuildUsed whether a <slot/> has taken the objects, or whether they are still to be
		// added at the end.
		bool slotFilled = false;
	};

	static constexpr size_t kMostNested = 50; // cards inside cards; the game's own need less than ten

	int OrderOf(const Object &object) const
	{
		auto it = m_Orders.find(&object);
		return it == m_Orders.end() ? 0 : it->second;
	}

	[[noreturn]] void Fail(pugi::xml_node node, const std::string &what) const { throw TreeError(Where(node) + ": " + what); }

	std::string Where(pugi::xml_node node) const
	{
		std::string path = node.path();
		if(const char *name = node.attribute("name").value(); *name)
			path += std::string(" '") + name + "'";
		return m_File->source + " " + path;
	}

	// --- Placeholders: {i}, {i+1:00}, {row}.

	std::string Expand(std::string_view inside) const
	{
		// "i+1:00" splits into the expression "i+1" and the format "00"; with i at 4 the value to
		// format is 5.
		size_t colon = inside.find(':');
		std::string_view format = colon == inside.npos ? std::string_view() : inside.substr(colon + 1);
		std::string_view expression = inside.substr(0, colon);
		size_t sign = expression.find_first_of("+-*");
		std::string_view name = expression.substr(0, sign);
		// From the back, so that the innermost counter is found first.
		auto known =
		        std::find_if(m_Variables.rbegin(), m_Variables.rend(), [name](const auto &entry) { return entry.first == name; });
		if(known == m_Variables.rend())
			throw TreeError(m_File->source + ": nothing is called {" + std::string(name) + "}");
		// Returned as text, so a plain {name} can stand for words as well as numbers. With a sign
		// or a format the value is read as a whole number.
		if(sign == expression.npos && format.empty())
			return known->second;
		int value = std::atoi(known->second.c_str());
		while(sign != expression.npos) {
			size_t next = expression.find_first_of("+-*", sign + 2); // an operand may be negative
			int operand = std::atoi(std::string(expression.substr(sign + 1, next - sign - 1)).c_str());
			// Strictly from left to right, without precedence: {i+2*3} with i at 1 gives 9.
			value = expression[sign] == '+' ? value + operand : expression[sign] == '-' ? value - operand : value * operand;
			sign = next;
		}
		return Format(value, format);
	}

	std::string Fill(std::string_view text) const
	{
		std::string filled;
		while(true) {
			size_t open = text.find('{');
			// A brace that is never closed stays as written. What Expand returns is not searched
			// again, so braces inside a parameter's value are not expanded a second time.
			size_t close = open == text.npos ? open : text.find('}', open);
			if(close == text.npos)
				break;
			filled += text.substr(0, open);
			filled += Expand(text.substr(open + 1, close - open - 1));
			text.remove_prefix(close + 1);
		}
		filled += text;
		return filled;
	}

	// Most values have no placeholder: those are passed on without a copy.
	std::string_view Value(pugi::xml_attribute attribute)
	{
		std::string_view text = attribute.value();
		if(text.find('{') == text.npos)
			return text;
		// A deque does not move its entries when it grows at the end, so earlier views stay good
		// until BuildOne clears them. SetObject relies on this: it collects several edges before
		// it uses them.
		return m_Filled.emplace_back(Fill(text));
	}

	// --- Objects.

	void BuildOne(pugi::xml_node node, const Making &making, Object *parent, std::vector<Object *> *made)
	{
		Object *object = making.use ? BuildUsed(Fill(making.use.value()), node, parent) : BuildNew(node, parent);
		// Noted for Sort, which runs when all roots of the file are built.
		if(making.order)
			m_Orders[object] = making.order.as_int();
		if(!m_Filled.empty())
			m_Filled.clear();
		// Whoever passes a list gets the object still asleep and wakes it through Finish, after
		// the links are resolved.
		if(made)
			made->push_back(object);
		else
			WakeUp(object); // nothing runs yet: somebody above still sleeps
	}

	Object *BuildNew(pugi::xml_node node, Object *parent)
	{
		Obj object = NewSleepingObject("", parent);
		try {
			// Attributes come before the inside: children look for a layout on their parent, so it
			// must have its own by the time they are built.
			SetObject(node, *object, nullptr);
			BuildInside(node, *object);
		} catch(...) {
			// Takes the half-built object out of the tree with all that was built below it; links
			// already noted for it are passed over by their handles.
			Destroy(object.get());
			throw;
		}
		return object;
	}

	// Without `onto` it makes an object. One that is there takes what stands inside the card, and keeps its name and place.
	Object *BuildUsed(std::string_view card, pugi::xml_node user, Object *parent, Object *onto = nullptr)
	{
		std::string resource = std::string(card) + ".xml";
		// Checked here so that the message names the using element. A file that was opened before
		// needs no second look.
		if(user && !s_Files.contains(resource) && !HasResource(resource))
			Fail(user, "there is no card '" + std::string(card) + "'");
		File &file = Open(resource);
		pugi::xml_node root = file.document.child("card");
		pugi::xml_node top = root.child("o");
		if(!top)
			throw TreeError(file.source + ": a card is <card> with one <o>");
		// Each card being built has one entry, so a card that uses itself, directly or through
		// others, ends here instead of exhausting the stack.
		if(m_Inserts.size() == kMostNested)
			throw TreeError(file.source + ": cards that use each other have no end");

		// The card sees its parameters and nothing else of the place where it is used.
		TreeParameters inside;
		for(pugi::xml_attribute parameter : root.attributes()) {
			// Filled while m_Variables are still those of the using place: with row="{i}", the
			// third copy of a repeat passes "2". A parameter that is not given keeps the card's
			// default.
			pugi::xml_attribute given = user.attribute(parameter.name());
			inside.emplace_back(parameter.name(), given ? Fill(given.value()) : parameter.value());
		}
		// Called from code: m_Variables hold the caller's parameters, which replace the defaults
		// by name.
		if(!user)
			for(const auto &[name, value] : m_Variables) {
				auto known = std::find_if(inside.begin(), inside.end(),
				                          [&name = name](const auto &entry) { return entry.first == name; });
				if(known == inside.end())
					throw TreeError(file.source + ": the card has no parameter '" + name + "'");
				known->second = value;
			}

		// From here to the pop, placeholders and messages belong to the card. The entry keeps the
		// using element's node, file and variables, both for FillSlot and for the way back.
		m_Inserts.push_back({user, m_File, std::exchange(m_Variables, inside)});
		m_File = &file;
		Object *object = BuildTop(top, parent, onto);

		Insert insert = std::move(m_Inserts.back());
		m_Inserts.pop_back();
		// Restored before the using element is applied, because the placeholders written in it
		// mean the variables of its own place.
		m_Variables = std::move(insert.variables);
		m_File = insert.file;
		// Comes after the card's own attributes, so those of the using element win. An existing
		// object is left out, which is how it keeps its name and place.
		if(user && !onto)
			SetObject(user, *object, &root);
		if(user)
			Override(user, *object, !insert.slotFilled);
		return object;
	}

	// A card's own object may stand on another card.
	Object *BuildTop(pugi::xml_node top, Object *parent, Object *onto)
	{
		// This card's top is then the using element of the next card, and its placeholders are
		// filled from this card's parameters.
		if(pugi::xml_attribute use = top.attribute("use"))
			return BuildUsed(Fill(use.value()), top, parent, onto);
		if(!onto)
			return BuildNew(top, parent);
		// Components that the object has take the card's values, missing ones are added, and the
		// card's objects go behind its children.
		Override(top, *onto, true);
		return onto;
	}

	// Components and children.
	void BuildInside(pugi::xml_node node, Object &object)
	{
		// In the order of the file, so what fills a slot comes between the siblings written before
		// and after it.
		for(pugi::xml_node inner = node.first_child(); inner; inner = inner.next_sibling()) {
			std::string_view kind = inner.name();
			if(kind == "o")
				Build(inner, &object);
			else if(kind == "slot")
				FillSlot(object);
			else
				SetComponent(inner, *object.Add(FindType(inner)));
		}
	}

	// Elements written inside an object that uses a card.
	void Override(pugi::xml_node node, Object &object, bool withObjects)
	{
		for(pugi::xml_node inner : node.children())
			if(std::string_view(inner.name()) != "o")
				Change(inner, object);
			else if(withObjects)
				Build(inner, &object);
	}

	// The objects written inside the using element, seen from where it stands.
	void FillSlot(Object &object)
	{
		if(m_Inserts.empty())
			return;
		// Taken off while its objects are built, so that a <slot/> among them refers to the next
		// card outwards. A card built from code has an empty node here, and the loop makes
		// nothing.
		Insert insert = std::move(m_Inserts.back());
		m_Inserts.pop_back();
		// Swapped, not copied: the card's variables and file wait in `insert` and come back with
		// the second pair of swaps.
		std::swap(m_Variables, insert.variables);
		std::swap(m_File, insert.file);
		for(pugi::xml_node child : insert.node.children("o"))
			Build(child, &object);
		std::swap(m_File, insert.file);
		std::swap(m_Variables, insert.variables);
		insert.slotFilled = true;
		m_Inserts.push_back(std::move(insert));
	}

	void SetObject(pugi::xml_node node, Object &object, const pugi::xml_node *card)
	{
		LayoutEdges edges;
		bool hasEdges = false;
		for(pugi::xml_attribute attribute = node.first_attribute(); attribute; attribute = attribute.next_attribute()) {
			uint64_t word = Word(attribute.name());
			// These are read elsewhere: by Making, BuildTop, AllHanging and Change.
			if(word == Word("repeat") || word == Word("count") || word == Word("use") || word == Word("into") ||
			   word == Word("order") || word == Word("path"))
				continue;
			if(card && card->attribute(attribute.name()))
				continue; // a parameter, used inside
			std::string_view value = Value(attribute);
			// Edges are only gathered here and handed over together after the loop.
			if(std::string_view *edge = FindEdge(edges, word)) {
				*edge = value;
				hasEdges = true;
			} else if(!SetValue(object, word, value))
				Fail(node, "an object has no '" + std::string(attribute.name()) + "', or not as '" + std::string(value) + "'");
		}
		// Everything below an element of the interface is one too.
		Obj parent = object.GetParent();
		// A child without edges gets a LayoutRect as well if its parent has a layout, with all
		// edges left empty.
		bool isElement = hasEdges || (parent && parent->Layout());
		if(isElement && !object.Layout())
			object.Add<LayoutRect>()->SetEdges(edges);
		else if(hasEdges)
			object.Layout()->SetEdges(edges);
	}

	static std::string_view *FindEdge(LayoutEdges &edges, uint64_t word)
	{
		// Pairs each word with a member of LayoutEdges, so the result points into the caller's
		// edges and can be written through. Other words give null, and SetObject tries them as
		// values of the object.
		static constexpr std::pair<uint64_t, std::string_view LayoutEdges::*> kEdges[] = {
		        {Word("left"), &LayoutEdges::left}, {Word("right"), &LayoutEdges::right},   {Word("top"), &LayoutEdges::top},
		        {Word("w"), &LayoutEdges::w},       {Word("bottom"), &LayoutEdges::bottom}, {Word("h"), &LayoutEdges::h},
		        {Word("x"), &LayoutEdges::x},       {Word("y"), &LayoutEdges::y},           {Word("pivot"), &LayoutEdges::pivot}};
		for(const auto &[known, edge] : kEdges)
			if(known == word)
				return &(edges.*edge);
		return nullptr;
	}

	static bool SetValue(Object &object, uint64_t word, std::string_view value)
	{
		// ParseNumbers writes up to three floats from place.x on, so x, y and z of Vec3 have to
		// lie one behind the other.
		Vec3 place;
		switch(word) {
		case Word("name"):
			object.SetName(std::string(value));
			return true;
		case Word("active"):
			if(value != "true" && value != "false")
				return false;
			object.SetActive(value == "true");
			return true;
		case Word("tag"):
			object.Tag = value;
			return true;
		case Word("layer"):
			object.Layer = LayerNumber(value);
			return true;
		case Word("position"):
			if(ParseNumbers(value, &place.x, 3) != 3)
				return false;
			object.SetLocalPosition(place);
			return true;
		case Word("rotation"):
			if(ParseNumbers(value, &place.x, 3) != 3)
				return false;
			object.SetLocalEuler(place);
			return true;
		case Word("scale"): {
			int numbers = ParseNumbers(value, &place.x, 3);
			// One number serves for all axes, so "2" means 2, 2, 2. Two numbers are refused, as is
			// 0, which stands for empty or malformed text.
			if(numbers != 1 && numbers != 3)
				return false;
			object.SetLocalScale(numbers == 1 ? Vec3(place.x) : place);
			return true;
		}
		default:
			return false;
		}
	}

	// --- Components.

	const ComponentType &FindType(pugi::xml_node node) const
	{
		const ComponentType *type = FindComponentType(node.name());
		if(!type)
			Fail(node, "no component is called '" + std::string(node.name()) + "'");
		return *type;
	}

	void SetComponent(pugi::xml_node node, Component &component)
	{
		const RecordType *fields = component.GetType().fields;
		// A component without a record of fields takes only "enabled" as an attribute.
		const FieldNames *names = fields ? &FieldNames::Of(*fields) : nullptr;
		for(pugi::xml_attribute attribute = node.first_attribute(); attribute; attribute = attribute.next_attribute()) {
			std::string_view name = attribute.name(), value = Value(attribute);
			const Field *field = names ? names->Find(name) : nullptr;
			// Fields are asked first: one that is itself called "enabled" takes the value in place
			// of the component's own switch.
			if(field)
				SetField(node, component, field->type(), field->In(&component), value);
			else if(name != "enabled")
				Fail(node, component.GetType().name + " has no field '" + std::string(name) + "'");
			else if(value == "true" || value == "false")
				component.SetEnabled(value == "true");
			else
				Fail(node, "enabled is true or false, not '" + std::string(value) + "'");
		}
		for(pugi::xml_node inner = node.first_child(); inner; inner = inner.next_sibling())
			SetInner(inner, component, *fields, &component);
	}

	void SetField(pugi::xml_node node, Component &component, const ValueType &type, void *value, std::string_view text)
	{
		// Only noted, since the target may stand further down or in a file that is built later. An
		// empty path leaves the field as it is.
		if(type.kind == ValueKind::ObjectLink || type.kind == ValueKind::ComponentLink) {
			if(!text.empty())
				m_Links.push_back({&component, &type, value, std::string(text), Where(node)});
			return;
		}
		// Lists of links need their own way, because SetFromText would pass each entry on to a
		// kind that it does not know.
		if(type.kind == ValueKind::List &&
		   (type.element().kind == ValueKind::ObjectLink || type.element().kind == ValueKind::ComponentLink)) {
			SetLinks(node, component, type, value, text);
			return;
		}
		if(!SetFromText(type, value, text))
			Fail(node, "'" + std::string(text) + "' is no value for that field");
	}

	void SetLinks(pugi::xml_node node, Component &component, const ValueType &type, void *list, std::string_view text)
	{
		std::vector<std::string_view> paths = SplitList(text);
		// Empty paths would otherwise leave entries that link to nothing: "a;;b" makes a list of
		// two.
		std::erase(paths, "");
		type.clear(list);
		for(size_t i = 0; i < paths.size(); i++)
			type.append(list);
		// Only now, when the list has its full length, do its entries stay where they are.
		for(size_t i = 0; i < paths.size(); i++)
			SetField(node, component, type.element(), type.at(list, i), paths[i]);
	}

	// A record, or one more entry of a list of records, written as an element.
	void SetInner(pugi::xml_node node, Component &component, const RecordType &record, void *owner)
	{
		const Field *field = FieldNames::Of(record).Find(node.name());
		if(!field)
			Fail(node, "no field is called '" + std::string(node.name()) + "'");
		const ValueType *type = &field->type();
		void *value = field->In(owner);
		if(type->kind == ValueKind::List) {
			// The first makes room for all, so that links into the entries stay valid.
			auto all = node.parent().children(node.name());
			// An element with no earlier sibling of its name is the first: a list that holds 2
			// entries, with three such elements, gets room for 5. Nothing is cleared, so elements
			// written for an existing component add to its list.
			if(!node.previous_sibling(node.name()))
				type->reserve(value, type->count(value) + size_t(std::distance(all.begin(), all.end())));
			value = type->append(value);
			type = &type->element();
		}
		// Follows the list step, so that entries of a list may be shared records too; from here on
		// the value is the record that was made.
		if(type->kind == ValueKind::Shared) {
			value = type->make(value);
			type = &type->element();
		}
		if(type->kind != ValueKind::Record)
			Fail(node, "that field holds no record: write it as an attribute");
		const RecordType &inner = type->record();
		for(pugi::xml_attribute attribute : node.attributes()) {
			const Field *part = FieldNames::Of(inner).Find(attribute.name());
			if(!part)
				Fail(node, inner.name + " has no field '" + attribute.name() + "'");
			SetField(node, component, part->type(), part->In(value), Value(attribute));
		}
		// Records nest to any depth. The component is passed down unchanged, since links inside a
		// record hang on the life of the component that holds it.
		for(pugi::xml_node part : node.children())
			SetInner(part, component, inner, value);
	}

	// --- Links.

	static Object *FindLinked(Object &from, std::string_view path)
	{
		if(path == ".")
			return &from;
		if(path == "..")
			return from.GetParent();
		// Starts at the object itself and climbs, so the nearest match wins: inside a repeated
		// card "Close" finds that copy's own child before one further up.
		for(Obj above = &from; above; above = above->GetParent())
			if(Obj found = above->TryFind(path))
				return found;
		return World::Get().Find(path);
	}

	File *m_File = nullptr;
	// Later entries hide earlier ones of the same name.
	TreeParameters m_Variables;
	// The cards being built, the innermost last.
	std::vector<Insert> m_Inserts;
	std::deque<std::string> m_Filled; // values with their placeholders filled, while they are in use
	std::vector<Link> m_Links;
	// Only objects with an `order` are entered; OrderOf gives 0 for the others.
	std::unordered_map<const Object *, int> m_Orders;
};

struct Hanging { // a file, or one of its parts, and the place where it hangs
	pugi::xml_node node;
	File *file;
	std::string scene, path;
	int order;
};

// All files of scenes by where they hang: what others hang below comes first.
std::vector<Hanging> s_Hanging;

const std::vector<Hanging> &AllHanging()
{
	std::vector<Hanging> &hanging = s_Hanging;
	// The list is made once and kept, so the files are not read again for the next scene.
	if(!hanging.empty())
		return hanging;
	for(const std::string &resource : ListResources("scenes", ".xml")) {
		try {
			File &file = Open(resource);
			pugi::xml_node root = file.document.first_child();
			if(std::string_view(root.name()) == "card")
				continue;
			std::string into = root.attribute("into").value();
			if(into.empty())
				throw TreeError(resource + ": it does not say where it hangs (into)");
			// One file may hang in several places and gets an entry for each.
			// "MainScene/Manager_UI" is parted at the first slash into scene and path; without a
			// slash the path is empty and the objects become roots.
			for(std::string_view place : SplitList(into)) {
				const size_t slash = place.find('/');
				const std::string scene(place.substr(0, slash)), path(slash == place.npos ? "" : place.substr(slash + 1));
				hanging.push_back({root, &file, scene, path, root.attribute("order").as_int()});
			}
		} catch(const std::exception &error) {
			LogError(error.what());
		}
	}
	auto depth = [](const Hanging &each) {
		// An empty path has depth 0, "Manager_UI" 1, "Manager_UI/Mail" 2.
		return each.path.empty() ? 0 : 1 + std::count(each.path.begin(), each.path.end(), '/');
	};
	// FillScene looks a place up just before it builds there, so files that make the upper objects
	// must come first. Files of equal depth and order stay as they were listed.
	std::stable_sort(hanging.begin(), hanging.end(), [&](const Hanging &a, const Hanging &b) {
		return std::pair(depth(a), a.order) < std::pair(depth(b), b.order);
	});
	return hanging;
}

void Finish(Builder &builder, const std::vector<Object *> &made)
{
	// Before anything wakes, so that components find their links set when they first run.
	builder.ResolveLinks();
	// Waking runs the components' code, which may destroy objects further on in the list. Handles
	// made beforehand let the test below notice that; plain pointers could not.
	for(const Obj &object : std::vector<Obj>(made.begin(), made.end()))
		if(object)
			WakeUp(object);
}

template<class Build>
Obj BuildGuarded(Build build)
{
	// Covers Finish as well, so an exception thrown while waking is also logged and gives an empty
	// result.
	try {
		Builder builder;
		Obj object = build(builder);
		Finish(builder, {object});
		return object;
	} catch(const std::exception &error) {
		LogError(error.what());
		return {};
	}
}

const System s_SceneFiller(Phase::Input, 0, nullptr, [] { World::Get().SetSceneFiller(FillScene); });

} // namespace

void FillScene(const std::string &scene)
{
	// One builder for the whole scene, so that links and orders reach across files.
	Builder builder;
	std::vector<Object *> made;
	for(const Hanging &each : AllHanging()) {
		if(each.scene != scene)
			continue;
		try {
			// Looked up now and not when the list was made, as an earlier file of this loop may
			// have just built it.
			Obj parent = each.path.empty() ? Obj() : World::Get().Find(each.path);
			if(!parent && !each.path.empty())
				throw TreeError(each.file->source + ": nothing to hang on at '" + each.path + "'");
			builder.SetFile(*each.file);
			// Marks where this file's roots begin, so that only they are sorted below.
			size_t first = made.size();
			if(std::string_view(each.node.name()) == "o")
				builder.Build(each.node, parent, &made);
			else
				for(pugi::xml_node node : each.node.children())
					if(std::string_view(node.name()) == "o")
						builder.Build(node, parent, &made);
					else if(parent)
						builder.Change(node, *parent);
					else
						throw TreeError(each.file->source + ": <" + node.name() + "> has no object to go to");
			for(size_t i = first; i < made.size(); i++)
				builder.Sort(*made[i]);
		} catch(const std::exception &error) {
			LogError(error.what());
		}
	}
	// After the last file, so links may lead to objects of any file in the scene.
	Finish(builder, made);
}

Obj BuildCard(std::string_view card, Object *parent, const TreeParameters &parameters)
{
	return BuildGuarded([&](Builder &builder) { return builder.BuildCard(card, parent, parameters); });
}

void ApplyCard(std::string_view card, Object &object)
{
	BuildGuarded([&](Builder &builder) {
		builder.ApplyCard(card, object);
		// Handed back so that Finish resolves the new links and calls WakeUp on the object, as for
		// a new one.
		return &object;
	});
}

Obj BuildTree(std::string_view xml, Object *parent, std::string_view source)
{
	return BuildGuarded([&](Builder &builder) {
		// Lives only until this lambda returns, which is before Finish; ResolveLinks therefore
		// must not touch the document.
		std::unique_ptr<File> file = Parse(std::string(xml), source);
		std::vector<Object *> made;
		builder.SetFile(*file);
		builder.Build(file->document.first_child(), parent, &made);
		// A root with repeat="0" makes nothing, and the caller gets an empty object.
		return made.empty() ? nullptr : made.front();
	});
}

std::vector<std::string> ListScenes()
{
	std::vector<std::string> scenes;
	// Scenes come in the order of AllHanging, each once, however many files hang in it.
	for(const Hanging &each : AllHanging())
		if(std::find(scenes.begin(), scenes.end(), each.scene) == scenes.end())
			scenes.push_back(each.scene);
	return scenes;
}

} // namespace engine
