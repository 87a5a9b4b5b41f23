/*
 * Feeds JSON text through nlohmann's event parser and stores values straight into the record they
 * belong to, without building a document first. A key or a list's next entry chooses a type and an
 * address, and the value event that follows converts into them. Opening events push a level that
 * the matching closing event pops; what has no place is passed over by counting depth alone. The
 * strict reader throws a DataError at the first misfit, while the lenient one notes the message
 * and goes on.
 */
#include "engine/data/old_json.h"

#include <cmath>
#include <limits>

#include <nlohmann/json.hpp>

namespace engine {
namespace {

using Json = nlohmann::json;

const char *NameOf(ValueKind kind)
{
	switch(kind) {
	case ValueKind::Bool:
		return "true or false";
	case ValueKind::Int:
	case ValueKind::UInt:
	case ValueKind::Long:
		return "a whole number";
	case ValueKind::Float:
	case ValueKind::Double:
		return "a number";
	case ValueKind::Text:
		return "a text";
	case ValueKind::Time:
		return "a date and time";
	case ValueKind::Enum:
		return "a name or number";
	case ValueKind::List:
	case ValueKind::Flags:
		return "a list";
	case ValueKind::Record:
	case ValueKind::Shared:
	case ValueKind::Map:
		return "an object";
	case ValueKind::Vector2:
	case ValueKind::Vector3:
	case ValueKind::Rotation:
	case ValueKind::Colour:
		return "an object of numbers";
	default:
		return "nothing: it has no text form";
	}
}

// Vectors are read as if they were records of floats.
struct Axes {
	// A letter's position is the axis number that Axis() takes: z in "xyzw" is 2.
	std::string_view names;
	int count;
};
// A count of 0 marks a kind that is no vector; start_object() and start_array() test for it.
Axes AxesOf(ValueKind kind)
{
	switch(kind) {
	case ValueKind::Vector2:
		return {"xy", 2};
	case ValueKind::Vector3:
		return {"xyz", 3};
	case ValueKind::Rotation:
		return {"xyzw", 4};
	case ValueKind::Colour:
		return {"rgba", 4};
	default:
		return {"", 0};
	}
}
// The index isn't checked here: for a rotation anything above 2 gives w. SetAxis() compares it
// with the count first.
float &Axis(ValueKind kind, void *value, int axis)
{
	switch(kind) {
	case ValueKind::Vector2:
		return (*static_cast<Vec2 *>(value))[axis];
	case ValueKind::Vector3:
		return (*static_cast<Vec3 *>(value))[axis];
	case ValueKind::Rotation: {
		Quat &q = *static_cast<Quat *>(value);
		return axis == 0 ? q.x : axis == 1 ? q.y : axis == 2 ? q.z : q.w;
	}
	default: {
		Color &c = *static_cast<Color *>(value);
		return axis == 0 ? c.r : axis == 1 ? c.g : axis == 2 ? c.b : c.a;
	}
	}
}

// Takes the parser's events and puts each value where it belongs at once. The stack holds the
// open lists and objects; where the next value goes is known before it comes.
class Reader : public Json::json_sax_t {
public:
	Reader(const ValueType &type, void *value, std::string_view source, UnknownMembers unknown)
	    : m_Source(source), m_Unknown(unknown), m_Type(&type), m_Value(value)
	{
		m_Stack.reserve(16);
	}

	bool null() override
	{
		// Place() has to run even for null, since it appends the list entry: [1,null] gives two
		// entries, the second as append() made it.
		if(!Place())
			return true;
		// Place() sets no address for a flag, so m_Value must not be used. A null counts as false,
		// which keeps the flags after it in their places.
		if(IsFlag()) {
			m_Stack.back().type->appendFlag(m_Stack.back().value, false);
			return true;
		}
		switch(m_Type->kind) {
		case ValueKind::Text:
			static_cast<std::string *>(m_Value)->clear();
			break;
		case ValueKind::List:
		case ValueKind::Flags:
		case ValueKind::Map:
			m_Type->clear(m_Value);
			break;
		case ValueKind::Shared:
			m_Type->reset(m_Value);
			break;
		// Numbers, times, records and vectors keep what they hold.
		default:
			break;
		}
		return true;
	}

	bool boolean(bool value) override
	{
		if(!Place())
			return true;
		if(IsFlag())
			m_Stack.back().type->appendFlag(m_Stack.back().value, value);
		else if(m_Type->kind == ValueKind::Bool)
			*static_cast<bool *>(m_Value) = value;
		else
			Mismatch("true or false");
		return true;
	}

	bool number_integer(number_integer_t value) override { return Whole(value); }
	bool number_unsigned(number_unsigned_t value) override
	{
		// Above 9223372036854775807 the value no longer fits an int64_t. As a double it can still
		// fill a float or double field, while whole-number fields refuse it for exceeding 9e15.
		if(value > number_unsigned_t(std::numeric_limits<int64_t>::max()))
			return number_float(double(value), {});
		return Whole(int64_t(value));
	}

	bool number_float(number_float_t value, const string_t &text) override
	{
		if(!Place())
			return true;
		// The range test precedes the cast, so 1e39 is refused for a float. For other kinds 3.0
		// and 1e3 pass as whole numbers and 2.5 doesn't; the limit of 9e15 stays below 2^53, up to
		// which a double holds every whole number exactly.
		if(m_Type->kind == ValueKind::Float) {
			if(std::abs(value) > std::numeric_limits<float>::max())
				Fail(text + " is out of range");
			*static_cast<float *>(m_Value) = float(value);
		} else if(m_Type->kind == ValueKind::Double)
			*static_cast<double *>(m_Value) = value;
		else if(value == std::floor(value) && std::abs(value) < 9e15)
			SetWhole(int64_t(value));
		else
			Mismatch(text.empty() ? "a number" : text.c_str());
		return true;
	}

	bool string(string_t &value) override
	{
		if(!Place())
			return true;
		switch(m_Type->kind) {
		case ValueKind::Text:
			*static_cast<std::string *>(m_Value) = value;
			break;
		case ValueKind::Time:
			// An empty text is accepted although it is no date.
			if(!DateTime::TryParse(value, *static_cast<DateTime *>(m_Value)) && !value.empty())
				Fail("expected a date and time, found \"" + value + "\"");
			break;
		case ValueKind::Enum:
			if(!m_Type->enumeration().Find(value, *static_cast<int *>(m_Value)))
				Fail("\"" + value + "\" is no " + m_Type->enumeration().name);
			break;
		default:
			Mismatch("a text");
		}
		return true;
	}

	bool binary(binary_t &) override { return false; } // not part of JSON text

	bool start_object(std::size_t) override
	{
		// Skip() raises the depth, so everything up to the matching end is passed over too.
		if(!Place())
			return Skip();
		// This turns m_Type into the type pointed to, so it has to come before the tests below,
		// which would refuse a shared pointer.
		if(m_Type->kind == ValueKind::Shared)
			MakeShared();
		// A map is emptied and filled anew, whereas a record isn't touched, so that its missing
		// members keep their values.
		if(m_Type->kind == ValueKind::Map)
			m_Type->clear(m_Value);
		else if(m_Type->kind != ValueKind::Record && !AxesOf(m_Type->kind).count)
			Mismatch("an object");
		Open();
		return true;
	}

	bool key(string_t &name) override
	{
		// Inside a skipped object the top of the stack is still the enclosing level, which this
		// key must not move.
		if(m_SkipDepth)
			return true;
		Level &level = m_Stack.back();
		if(level.type->kind == ValueKind::Map) {
			m_Type = level.element;
			m_Value = level.type->insert(level.value, std::string(name));
			// For maps the index serves only Fail(), which asks keyAt for the name.
			level.index = int(level.type->count(level.value)) - 1;
		} else if(level.type->kind == ValueKind::Record)
			FindField(level, name);
		else
			FindAxis(level, name);
		return true;
	}

	bool end_object() override { return Close(); }

	bool start_array(std::size_t) override
	{
		if(!Place())
			return Skip();
		// Besides lists and flags, vectors may come as lists: [1,2,3] fills x, y and z in turn.
		if(m_Type->kind == ValueKind::List || m_Type->kind == ValueKind::Flags)
			m_Type->clear(m_Value);
		else if(!AxesOf(m_Type->kind).count)
			Mismatch("a list");
		Open();
		// From now on Place() finds the target by counting, without waiting for key().
		m_Stack.back().isList = true;
		return true;
	}

	bool end_array() override { return Close(); }

	// Fail() throws, so nothing is returned; the message also tells how far into the record the
	// reading had come.
	bool parse_error(std::size_t, const std::string &, const nlohmann::detail::exception &error) override
	{
		std::string_view what = error.what(); // "[json.exception.parse_error.101] parse error at line 1, column 2: ..."
		if(size_t end = what.find("] "); end != std::string_view::npos)
			what.remove_prefix(end + 2);
		constexpr size_t kMost = 200; // a text that never ends would be quoted whole
		Fail(std::string(what.substr(0, kMost)) + (what.size() > kMost ? "..." : ""));
	}

protected:
	// For a value that doesn't fit, in the place where one belongs. What it holds is passed over with it.
	void LeaveAsItWas(bool opens)
	{
		if(m_Type->kind == ValueKind::Shared && !m_Stack.empty() && m_Stack.back().isList)
			MakeShared(); // a list's entries are counted on
		// Adds 1 for a misfit that opened a list or object, whose contents and end are still to
		// come, and 0 for a single value.
		m_SkipDepth += opens;
	}

private:
	struct Level {
		const ValueType *type;
		void *value;
		const ValueType *element = nullptr; // List, Map
		// Set for records only; Fail() then takes the index as a field number.
		const RecordType *record = nullptr;
		int index = -1; // of the entry, field or axis being read
		bool isList = false;
	};

	// Decides where the value that now begins goes; false when it is to be passed over.
	bool Place()
	{
		if(m_SkipDepth)
			return false;
		// The outermost value: the constructor has already set its type and address.
		if(m_Stack.empty())
			return true;
		Level &level = m_Stack.back();
		if(!level.isList)
			return m_Value != nullptr; // found by key()
		// Counted up before SetAxis(), which reads the index.
		++level.index;
		if(level.type->kind == ValueKind::List) {
			m_Type = level.element;
			// Growing a list may move its entries. The addresses on the stack stay good because
			// only the innermost open level ever grows.
			m_Value = level.type->append(level.value);
		} else if(level.type->kind == ValueKind::Flags)
			m_Type = &ValueOf<bool>();
		else
			SetAxis(level);
		return true;
	}

	bool IsFlag() const { return !m_Stack.empty() && m_Stack.back().type->kind == ValueKind::Flags; }

	void FindField(Level &level, const std::string &name)
	{
		// Members mostly come in the order of their fields.
		const std::vector<Field> &fields = level.record->fields;
		size_t next = size_t(level.index + 1);
		// With index -1 the first guess is field 0. After a gap one Find() sets the index, and the
		// guesses hold again from there.
		const Field *field = next < fields.size() && name == fields[next].name ? &fields[next] : level.record->Find(name);
		if(!field) {
			if(m_Unknown == UnknownMembers::Refuse)
				Fail(level.record->name + " has no \"" + name + "\"");
			// Makes Place() refuse the value that follows, with everything in it. The index stays,
			// so the next guess is still good.
			m_Value = nullptr;
			return;
		}
		// The index is the distance from the start of the vector, so Find() must return an element
		// of this same vector.
		level.index = int(field - fields.data());
		m_Type = &field->type();
		m_Value = field->In(level.value);
	}

	void FindAxis(Level &level, const std::string &name)
	{
		// The length is tested first, so that an empty name has no letter taken from it and "xy"
		// isn't read as x.
		size_t axis = name.size() == 1 ? AxesOf(level.type->kind).names.find(name[0]) : std::string_view::npos;
		if(axis == std::string_view::npos) {
			m_Value = nullptr;
			return;
		}
		level.index = int(axis);
		SetAxis(level);
	}

	void SetAxis(Level &level)
	{
		// Only lists get here with too high an index: the third number of [1,2,3] for a Vector2
		// has index 2, and the count is 2. With fewer numbers the remaining axes keep their
		// values.
		if(level.index >= AxesOf(level.type->kind).count)
			Fail("too many numbers");
		m_Type = &ValueOf<float>();
		m_Value = &Axis(level.type->kind, level.value, level.index);
	}

	void MakeShared()
	{
		// m_Type is replaced last, because make() is called on the pointer's own type.
		const ValueType &target = m_Type->element();
		m_Value = m_Type->make(m_Value);
		m_Type = &target;
	}

	void Open()
	{
		Level level{m_Type, m_Value};
		if(m_Type->element)
			level.element = &m_Type->element();
		if(m_Type->record)
			level.record = &m_Type->record();
		m_Stack.push_back(level);
	}

	bool Skip()
	{
		++m_SkipDepth;
		return true;
	}

	bool Close()
	{
		// While skipping, an end belongs to a skipped beginning, so the stack must stay. For an
		// unknown member holding {"a":[1]} the depth goes 1, 2, 1, 0.
		if(m_SkipDepth)
			--m_SkipDepth;
		else
			m_Stack.pop_back();
		return true;
	}

	bool Whole(int64_t value)
	{
		if(Place())
			SetWhole(value);
		return true;
	}

	void SetWhole(int64_t value)
	{
		switch(m_Type->kind) {
		case ValueKind::Int:
			*static_cast<int *>(m_Value) = InRange<int>(value);
			break;
		case ValueKind::UInt:
			*static_cast<unsigned *>(m_Value) = InRange<unsigned>(value);
			break;
		case ValueKind::Long:
			*static_cast<int64_t *>(m_Value) = value;
			break;
		case ValueKind::Float:
			*static_cast<float *>(m_Value) = float(value);
			break;
		case ValueKind::Double:
			*static_cast<double *>(m_Value) = double(value);
			break;
		// A number is checked only against the range of int, not against the names of the
		// enumeration.
		case ValueKind::Enum:
			*static_cast<int *>(m_Value) = InRange<int>(value);
			break;
		default:
			Mismatch("a number");
		}
	}

	template<class T>
	T InRange(int64_t value)
	{
		// Compared as int64_t before the cast, which would otherwise wrap: for unsigned, -1 and
		// 4294967296 are both refused.
		if(value < int64_t(std::numeric_limits<T>::min()) || value > int64_t(std::numeric_limits<T>::max()))
			Fail(std::to_string(value) + " is out of range");
		return T(value);
	}

	[[noreturn]] void Mismatch(const char *found)
	{
		Fail(std::string("expected ") + NameOf(IsFlag() ? ValueKind::Bool : m_Type->kind) + ", found " + found);
	}

	[[noreturn]] void Fail(const std::string &what)
	{
		// Joins the levels into a path such as Units[2].Position.x, from the outermost inwards.
		std::string path;
		for(const Level &level : m_Stack) {
			// Nothing inside this level has been reached yet, so it adds nothing to the path.
			if(level.index < 0)
				continue;
			if(level.isList)
				path += "[" + std::to_string(level.index) + "]";
			else {
				path += path.empty() ? "" : ".";
				if(level.record)
					path += level.record->fields[size_t(level.index)].name;
				else if(level.type->keyAt)
					path += level.type->keyAt(level.value, size_t(level.index));
				else
					path += AxesOf(level.type->kind).names[size_t(level.index)];
			}
		}
		throw DataError(std::string(m_Source) + ": " + (path.empty() ? "" : path + ": ") + what);
	}

	// Only a view: the caller's text must outlive the reader.
	std::string_view m_Source;
	UnknownMembers m_Unknown;
	std::vector<Level> m_Stack;
	// Where the next value goes; no value: to be passed over.
	const ValueType *m_Type;
	void *m_Value;
	// How many skipped lists and objects are open. Above 0, neither the stack nor the target
	// changes.
	int m_SkipDepth = 0;
};

// Goes on after a value that doesn't fit.
class LenientReader final : public Reader {
public:
	LenientReader(const ValueType &type, void *value, std::string_view source, std::vector<std::string> &misfits)
	    : Reader(type, value, source, UnknownMembers::Ignore), m_Misfits(misfits)
	{}

	bool boolean(bool value) override
	{
		return Try([&] { return Reader::boolean(value); });
	}
	bool number_integer(number_integer_t value) override
	{
		return Try([&] { return Reader::number_integer(value); });
	}
	bool number_unsigned(number_unsigned_t value) override
	{
		return Try([&] { return Reader::number_unsigned(value); });
	}
	bool number_float(number_float_t value, const string_t &text) override
	{
		return Try([&] { return Reader::number_float(value, text); });
	}
	bool string(string_t &value) override
	{
		return Try([&] { return Reader::string(value); });
	}
	bool start_object(std::size_t size) override
	{
		// The true tells Try() that a misfit here leaves something open, whose contents must be
		// skipped.
		return Try([&] { return Reader::start_object(size); }, true);
	}
	bool start_array(std::size_t size) override
	{
		return Try([&] { return Reader::start_array(size); }, true);
	}
	bool parse_error(std::size_t place, const std::string &token, const nlohmann::detail::exception &error) override
	{
		Try([&] { return Reader::parse_error(place, token, error); });
		// Broken text can't be read further, so the parser is stopped; what was stored before
		// stays.
		return false;
	}

private:
	template<class Read>
	bool Try(Read read, bool opens = false)
	{
		try {
			// When this throws, Place() has usually chosen the target already, so a list entry
			// exists and only its value is missing.
			return read();
		} catch(const DataError &error) {
			m_Misfits.push_back(error.what());
			LeaveAsItWas(opens);
			// To the parser the misfit was a success, so it goes on with the next event.
			return true;
		}
	}

	std::vector<std::string> &m_Misfits;
};

} // namespace

void ReadJson(const ValueType &type, void *value, std::string_view text, std::string_view source, UnknownMembers unknown)
{
	Reader reader(type, value, source, unknown);
	// Comments are allowed exactly where unknown members are refused. The flag for the whole text
	// makes anything after the value an error.
	const bool whole = true, comments = unknown == UnknownMembers::Refuse;
	Json::sax_parse(text.begin(), text.end(), &reader, Json::input_format_t::json, whole, comments);
}

void ReadWhatFits(const ValueType &type, void *value, std::string_view text, std::string_view source,
                  std::vector<std::string> &misfits)
{
	LenientReader reader(type, value, source, misfits);
	// The result isn't needed: a failed parse has left its message among the misfits.
	Json::sax_parse(text.begin(), text.end(), &reader);
}

} // namespace engine
