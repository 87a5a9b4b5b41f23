/*
 * Writes text into a value whose type is known only at run time. SetFromText picks the parser by
 * the kind, and for a list goes through SetList, which calls it again for every entry.
 * ParseNumbers reads the parts of vectors and rotations.
 */
#include "engine/tree/text_value.h"

#include "engine/data/parse.h"

namespace engine {
namespace {

bool SetList(const ValueType &type, void *value, std::string_view text)
{
	// The old entries go first and a bad entry ends the loop, so after false the list holds what
	// was read up to there.
	type.clear(value);
	for(std::string_view entry : SplitList(text))
		if(!SetFromText(type.element(), type.append(value), entry))
			return false;
	return true;
}

} // namespace

int ParseNumbers(std::string_view text, float *numbers, int count)
{
	int found = 0;
	while(found < count) {
		size_t start = text.find_first_not_of(" ,\t\n\r");
		if(start == text.npos)
			return found;
		size_t end = text.find_first_of(" ,\t\n\r", start);
		// One malformed part makes the result 0, though earlier numbers are already written: "1
		// 2.5 0" gives 3 for a count of 3, "1 x 0" gives 0.
		if(!ParseNumber(text.substr(start, end == text.npos ? end : end - start), numbers[found]))
			return 0;
		found++;
		if(end == text.npos)
			return found;
		text.remove_prefix(end);
	}
	return found;
}

bool SetFromText(const ValueType &type, void *value, std::string_view text)
{
	float numbers[4];
	switch(type.kind) {
	case ValueKind::Bool:
		if(text != "true" && text != "false")
			return false;
		*static_cast<bool *>(value) = text == "true";
		return true;
	case ValueKind::Int:
		return ParseNumber(text, *static_cast<int *>(value));
	case ValueKind::UInt:
		return ParseNumber(text, *static_cast<unsigned *>(value));
	case ValueKind::Long:
		return ParseNumber(text, *static_cast<int64_t *>(value));
	case ValueKind::Float:
		return ParseNumber(text, *static_cast<float *>(value));
	case ValueKind::Double:
		return ParseNumber(text, *static_cast<double *>(value));
	case ValueKind::Text:
		*static_cast<std::string *>(value) = text;
		return true;
	case ValueKind::Time:
		return DateTime::TryParse(text, *static_cast<DateTime *>(value));
	case ValueKind::Enum:
		// A name is tried first, then a plain number.
		return type.enumeration().Find(text, *static_cast<int *>(value)) || ParseNumber(text, *static_cast<int *>(value));
	case ValueKind::List:
		return SetList(type, value, text);
	case ValueKind::Vector2:
		// Parsed into the local array, so a failure leaves the vector as it was.
		if(ParseNumbers(text, numbers, 2) != 2)
			return false;
		*static_cast<Vec2 *>(value) = {numbers[0], numbers[1]};
		return true;
	case ValueKind::Vector3:
		if(ParseNumbers(text, numbers, 3) != 3)
			return false;
		*static_cast<Vec3 *>(value) = {numbers[0], numbers[1], numbers[2]};
		return true;
	case ValueKind::Rotation: // as angles
		if(ParseNumbers(text, numbers, 3) != 3)
			return false;
		*static_cast<Quat *>(value) = Euler(numbers[0], numbers[1], numbers[2]);
		return true;
	case ValueKind::Colour:
		return ParseColor(text, *static_cast<Color *>(value));
	// Links, records and shared values have no case and end here.
	default:
		return false;
	}
}

} // namespace engine
