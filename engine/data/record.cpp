/*
 * Builds the table of a record's fields and looks up fields by name and enumerators by name or
 * number.
 */
#include "engine/data/record.h"

#include <algorithm>

namespace engine {

RecordType::RecordType(const char *recordName, std::vector<Field> own, const RecordType *base) : name(recordName)
{
	// A class may be described as "space::Name"; files write only the name.
	if(size_t colon = name.rfind(':'); colon != std::string::npos)
		name.erase(0, colon + 1);
	if(base)
		fields = base->fields;
	fields.insert(fields.end(), own.begin(), own.end());

	// Holds indices into fields, so fields must stay as they are from here on.
	m_ByName.reserve(fields.size());
	for(size_t i = 0; i < fields.size(); ++i)
		m_ByName.emplace_back(fields[i].name, int(i));
	// Equal names sort by index, so Find gives the first of them, the base's before an own one.
	std::sort(m_ByName.begin(), m_ByName.end());
}

const Field *RecordType::Find(std::string_view field) const
{
	auto it = std::lower_bound(m_ByName.begin(), m_ByName.end(), field,
	                           [](const auto &entry, std::string_view wanted) { return entry.first < wanted; });
	return it != m_ByName.end() && it->first == field ? &fields[size_t(it->second)] : nullptr;
}

const char *EnumType::NameOf(int value) const
{
	// When two enumerators share a number, the first described gives the name.
	for(const auto &[text, number] : values)
		if(number == value)
			return text;
	return "";
}

bool EnumType::Find(std::string_view text, int &value) const
{
	for(const auto &[known, number] : values)
		if(text == known) {
			value = number;
			return true;
		}
	return false;
}

} // namespace engine
