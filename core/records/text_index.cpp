#include "core/records/text_index.h"

#include <bit>
#include <functional>

const LocalizingData *TextIndex::Find(const Records<LocalizingData> &rows, std::string_view key)
{
	if(rows.empty())
		return nullptr;
	if(rows.size() != m_Count || rows.front() != m_First)
		Build(rows);
	size_t mask = m_Entries.size() - 1, hash = std::hash<std::string_view>()(key);
	for(size_t i = hash & mask; m_Entries[i].place != kEmpty; i = (i + 1) & mask) {
		const LocalizingData *row = m_Entries[i].hash == uint32_t(hash >> 32) ? rows[m_Entries[i].place].get() : nullptr;
		if(row && row->Key == key)
			return row;
	}
	return nullptr;
}

void TextIndex::Build(const Records<LocalizingData> &rows)
{
	m_First = rows.front();
	m_Count = rows.size();
	m_Entries.assign(std::bit_ceil(rows.size() * 2), Entry());
	size_t mask = m_Entries.size() - 1;
	for(size_t place = 0; place < rows.size(); ++place) {
		if(!rows[place])
			continue;
		size_t hash = std::hash<std::string_view>()(rows[place]->Key), i = hash & mask;
		while(m_Entries[i].place != kEmpty)
			i = (i + 1) & mask;
		m_Entries[i] = {uint32_t(hash >> 32), uint32_t(place)};
	}
}
