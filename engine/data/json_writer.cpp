/*
 * Turns a value into compact JSON by walking its type description and appending to a single
 * string. WriteJson chooses by kind and is called again for record fields, shared targets and
 * entries, so nested data becomes recursion. What the string already holds stays in front, which
 * lets a parent write its bracket or name first. Links and other kinds without a text form are
 * left out of records and become null elsewhere.
 */
#include "engine/data/json.h"

#include <charconv>
#include <cmath>

#include "engine/text/utf8.h"

namespace engine {
namespace {

template<class T>
void WriteNumber(T value, std::string &out)
{
	if constexpr(std::is_floating_point_v<T>)
		if(!std::isfinite(value)) {
			out += "null"; // JSON has no such numbers; a reader keeps its default
			return;
		}
	// Enough for the longest results, about 20 characters for an int64_t and 24 for a double.
	// to_chars ignores the locale and gives the shortest digits that read back as the same value.
	char digits[32];
	out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void WriteControlCharacter(char c, std::string &out)
{
	switch(c) {
	case '\n':
		out += "\\n";
		break;
	case '\r':
		out += "\\r";
		break;
	case '\t':
		out += "\\t";
		break;
	default:
		const char *hex = "0123456789abcdef";
		out += "\\u00";
		out += hex[(c >> 4) & 15];
		out += hex[c & 15];
	}
}

// Writes the printable ASCII at the front and returns its length. Whole records travel as texts inside an answer, and
// every fifth character of those is a quote: so they are escaped without a branch, a block at a time.
size_t WritePrintable(std::string_view text, std::string &out)
{
	constexpr size_t kBlock = 256;
	for(size_t done = 0;;) {
		// Twice the block, since every character may need a backslash.
		char block[2 * kBlock], *end = block;
		const size_t limit = std::min(text.size(), done + kBlock);
		// One comparison finds both ends: as an unsigned char a line feed, 10 - 32, becomes 234,
		// and bytes from 0x80 on give at least 0x60.
		for(; done < limit && (unsigned char)(text[done] - 0x20) < 0x60; ++done) {
			const char c = text[done];
			*end = '\\';
			// The backslash is already written; the end moves past it only for a quote or
			// backslash, otherwise the character overwrites it.
			end += (c == '"') | (c == '\\');
			*end++ = c;
		}
		out.append(block, size_t(end - block));
		// Stopping short of the limit means a byte that needs other treatment. A full block with
		// text left goes round again.
		if(done < limit || done == text.size())
			return done;
	}
}

// A text cut inside a character would make the whole record unreadable: such bytes become U+FFFD.
void WriteText(std::string_view text, std::string &out)
{
	// Growing step by step would copy a long text again and again.
	if(const size_t needed = out.size() + text.size() * 3 / 2; needed > out.capacity())
		out.reserve(needed * 2);
	out += '"';
	for(;;) {
		text.remove_prefix(WritePrintable(text, out));
		if(text.empty())
			break;
		// Gives 0 where no whole character begins, 1 for the control characters left over by
		// WritePrintable(), and more for longer ones, which are copied unchanged.
		const size_t length = LetterSize(text);
		if(length == 1)
			WriteControlCharacter(text[0], out);
		else
			out += length ? text.substr(0, length) : "\xEF\xBF\xBD";
		// At least one byte must go, or a broken one would hold the loop forever. Each broken byte
		// gets its own U+FFFD.
		text.remove_prefix(std::max<size_t>(length, 1));
	}
	out += '"';
}

// The names need at least Count letters, in the order of the values.
template<size_t Count>
void WriteAxes(const char *names, const float (&values)[Count], std::string &out)
{
	for(size_t i = 0; i < Count; ++i) {
		out += i ? ",\"" : "{\"";
		out += names[i];
		out += "\":";
		WriteNumber(values[i], out);
	}
	out += '}';
}

bool HasTextForm(const Field &field)
{
	ValueKind kind = field.type().kind;
	return kind != ValueKind::ObjectLink && kind != ValueKind::ComponentLink && kind != ValueKind::Other;
}

void WriteRecord(const RecordType &record, const void *value, std::string &out)
{
	// Also tells whether anything was written: if it is still '{' at the end, no field had a text
	// form and both braces are due.
	char before = '{';
	for(const Field &field : record.fields) {
		if(!HasTextForm(field))
			continue;
		out += before;
		out += '"';
		// Written without escaping, so a field's name must not contain quotes or backslashes.
		out += field.name;
		out += "\":";
		WriteJson(field.type(), field.In(value), out);
		before = ',';
	}
	out += before == '{' ? "{}" : "}";
}

void WriteEntries(const ValueType &type, const void *value, std::string &out)
{
	const bool isMap = type.kind == ValueKind::Map;
	out += isMap ? '{' : '[';
	for(size_t i = 0, count = type.count(value); i < count; ++i) {
		if(i)
			out += ',';
		// Flags are read through flagAt and never reach at() or element() below.
		if(type.kind == ValueKind::Flags) {
			out += type.flagAt(value, i) ? "true" : "false";
			continue;
		}
		if(isMap) {
			// Keys are data, unlike field names, and so are escaped.
			WriteText(type.keyAt(value, i), out);
			out += ':';
		}
		// at() wants a pointer that isn't const; the entry is only read.
		WriteJson(type.element(), type.at(const_cast<void *>(value), i), out);
	}
	out += isMap ? '}' : ']';
}

} // namespace

void WriteJson(const ValueType &type, const void *value, std::string &out)
{
	switch(type.kind) {
	case ValueKind::Bool:
		out += *static_cast<const bool *>(value) ? "true" : "false";
		break;
	case ValueKind::Int:
	case ValueKind::Enum:
		WriteNumber(*static_cast<const int *>(value), out);
		break;
	case ValueKind::UInt:
		WriteNumber(*static_cast<const unsigned *>(value), out);
		break;
	case ValueKind::Long:
		WriteNumber(*static_cast<const int64_t *>(value), out);
		break;
	case ValueKind::Float:
		WriteNumber(*static_cast<const float *>(value), out);
		break;
	case ValueKind::Double:
		WriteNumber(*static_cast<const double *>(value), out);
		break;
	case ValueKind::Text:
		WriteText(*static_cast<const std::string *>(value), out);
		break;
	case ValueKind::Time:
		WriteText(static_cast<const DateTime *>(value)->ToString(), out);
		break;
	case ValueKind::Record:
		WriteRecord(type.record(), value, out);
		break;
	case ValueKind::Shared:
		// A shared record is written as its contents, with no sign that others hold it too.
		if(const void *target = type.target(value))
			WriteJson(type.element(), target, out);
		else
			out += "null";
		break;
	case ValueKind::List:
	case ValueKind::Flags:
	case ValueKind::Map:
		WriteEntries(type, value, out);
		break;
	case ValueKind::Vector2: {
		const Vec2 &v = *static_cast<const Vec2 *>(value);
		WriteAxes("xy", {v.x, v.y}, out);
		break;
	}
	case ValueKind::Vector3: {
		const Vec3 &v = *static_cast<const Vec3 *>(value);
		WriteAxes("xyz", {v.x, v.y, v.z}, out);
		break;
	}
	case ValueKind::Rotation: {
		const Quat &q = *static_cast<const Quat *>(value);
		WriteAxes("xyzw", {q.x, q.y, q.z, q.w}, out);
		break;
	}
	case ValueKind::Colour: {
		const Color &c = *static_cast<const Color *>(value);
		WriteAxes("rgba", {c.r, c.g, c.b, c.a}, out);
		break;
	}
	default:
		out += "null";
	}
}

} // namespace engine
