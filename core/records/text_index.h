#pragma once
// Finds the rows of the text table by key. It notices by itself that the table was replaced.
//
// Every text on the screen goes through here, and the table is far larger than the
// processor's cache: so a look-up touches as little of it as possible. Keys are told apart by
// 64 bits of hash, without looking at the keys themselves.

#include "core/records/story.h"

class TextIndex {
public:
	// The first row of that key, or null.
	const LocalizingData *Find(const Records<LocalizingData> &rows, std::string_view key);

private:
	struct Entry {
		size_t hash = 0;
		const LocalizingData *row = nullptr;
	};
	void Build(const Records<LocalizingData> &rows);

	Records<LocalizingData> m_Rows; // held, so that no other table can have a row at the same address
	std::vector<Entry> m_Entries;   // a power of two, at most half full
};
