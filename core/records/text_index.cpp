/*
 * Looks up rows through an open-addressed hash table, which Find builds anew when it is given
 * other rows than last time.
 */
#include "core/records/text_index.h"

#include <bit>
#include <functional>

const LocalizingData *TextIndex::Find(const Records<LocalizingData> &rows, std::string_view key)
{
	if(rows.empty())
		return nullptr;
	// Size and first row stand for the whole list, so a table changed in place is noticed only if
	// one of them differs.
	if(rows.size() != m_Rows.size() || rows.front() != m_Rows.front())
		Build(rows);
	size_t mask = m_Entries.size() - 1, hash = std::hash<std::string_view>()(key);
	for(size_t i = hash & mask; m_Entries[i].row; i = (i + 1) & mask)
		if(m_Entries[i].hash == hash)
			return m_Entries[i].row;
	return nullptr;
}

void TextIndex::Build(const Records<LocalizingData> &rows)
{
	m_Rows = rows;
	// Three rows ask for 6 slots and get 8, so the mask is 7. The slots left empty are what ends
	// the loops here and in Find.
	m_Entries.assign(std::bit_ceil(rows.size() * 2), Entry());
	size_t mask = m_Entries.size() - 1;
	for(const Ref<LocalizingData> &row : rows) {
		if(!row)
			continue;
		size_t hash = std::hash<std::string_view>()(row->Key), i = hash & mask;
		// Rows of the same key line up in table order, so Find meets the first of them first.
		while(m_Entries[i].row)
			i = (i + 1) & mask;
		m_Entries[i] = {hash, row.get()};
	}
}
