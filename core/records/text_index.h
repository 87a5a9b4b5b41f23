#pragma once
// Finds the rows of the text table by key. It notices by itself that the table was replaced.

#include "core/records/story.h"

class TextIndex {
public:
	// The first row of that key, or null.
	const LocalizingData *Find(const Records<LocalizingData> &rows, std::string_view key);

private:
	struct Entry {
		uint32_t hash = 0;
		uint32_t place = kEmpty;
	};
	static constexpr uint32_t kEmpty = ~0u;

	void Build(const Records<LocalizingData> &rows);

	// Held, so that no later table can have its first row at the same address.
	Ref<LocalizingData> m_First;
	size_t m_Count = 0;
	std::vector<Entry> m_Entries; // a power of two, at most half full
};
