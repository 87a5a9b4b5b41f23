#include "engine/tree/text_value.h"

#include <charconv>

namespace engine {
namespace {

template<class T>
bool ParseNumber(std::string_view text, T &value)
{
	if(text.starts_with('+'))
		text.remove_prefix(1);
	T number{};
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if(error != std::errc() || end != text.data() + text.size())
		return false;
	value = number;
	return true;
}

std::string_view Trim(std::string_view text)
{
	size_t first = text.find_first_not_of(" \t\n\r");
	return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(" \t\n\r") + 1 - first);
}

bool SetList(const ValueType &type, void *value, std::string_view text)
{
	type.clear(value);
	text = Trim(text);
	while(!text.empty()) {
		size_t end = text.find(';');
		if(!SetFromText(type.element(), type.append(value), Trim(text.substr(0, end))))
			return false;
		text = end == text.npos ? std::string_view() : text.substr(end + 1);
	}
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
		if(!ParseNumber(text.substr(start, end == text.npos ? end : end - start), numbers[found]))
			return 0;
		found++;
		if(end == text.npos)
			return found;
		text.remove_prefix(end);
	}
	return found;
}

bool ParseColor(std::string_view text, Color &color)
{
	if(!text.starts_with('#'))
		return false;
	text.remove_prefix(1);
	bool brief = text.size() == 3;
	if(!brief && text.size() != 6 && text.size() != 8)
		return false;
	unsigned bits = 0;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
	if(error != std::errc() || end != text.data() + text.size())
		return false;
	auto part = [bits](int shift) { return float(bits >> shift & 0xff) / 255; };
	auto digit = [bits](int shift) { return float(bits >> shift & 0xf) / 15; };
	if(brief)
		color = {digit(8), digit(4), digit(0), 1};
	else if(text.size() == 6)
		color = {part(16), part(8), part(0), 1};
	else
		color = {part(24), part(16), part(8), part(0)};
	return true;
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
		return type.enumeration().Find(text, *static_cast<int *>(value)) || ParseNumber(text, *static_cast<int *>(value));
	case ValueKind::List:
		return SetList(type, value, text);
	case ValueKind::Vector2:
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
	default:
		return false;
	}
}

} // namespace engine
