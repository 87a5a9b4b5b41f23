#pragma once
// A map from text that keeps the order in which its keys were added, with an index
// beside it: the game's text tables have 10,000 keys and are shown and stored in order.

#include <initializer_list>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

// Its index: a map in no order that is asked with any kind of text, without a copy.
struct TextHash : std::hash<std::string_view> {
	using is_transparent = void;
};
template<class T>
using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

template<class T>
class OrderedMap {
public:
	using value_type = std::pair<std::string, T>;

	OrderedMap() = default;
	OrderedMap(std::initializer_list<value_type> entries)
	{
		for(const auto &[key, value] : entries)
			(*this)[key] = value;
	}

	T &operator[](std::string_view key)
	{
		if(T *found = Find(key))
			return *found;
		m_Index.emplace(std::string(key), m_Entries.size());
		return m_Entries.emplace_back(std::string(key), T()).second;
	}
	T *Find(std::string_view key)
	{
		auto it = m_Index.find(key);
		return it == m_Index.end() ? nullptr : &m_Entries[it->second].second;
	}
	const T *Find(std::string_view key) const { return const_cast<OrderedMap *>(this)->Find(key); }
	bool Contains(std::string_view key) const { return Find(key) != nullptr; }
	// The value, or the type's default.
	T Get(std::string_view key, T fallback = T()) const
	{
		const T *found = Find(key);
		return found ? *found : fallback;
	}
	bool Remove(std::string_view key)
	{
		auto it = m_Index.find(key);
		if(it == m_Index.end())
			return false;
		size_t place = it->second;
		m_Index.erase(it);
		m_Entries.erase(m_Entries.begin() + std::ptrdiff_t(place));
		for(auto &[name, index] : m_Index)
			index -= index > place;
		return true;
	}
	void Clear()
	{
		m_Entries.clear();
		m_Index.clear();
	}
	void Reserve(size_t count)
	{
		m_Entries.reserve(count);
		m_Index.reserve(count);
	}
	size_t size() const { return m_Entries.size(); }
	bool empty() const { return m_Entries.empty(); }
	auto begin() { return m_Entries.begin(); }
	auto end() { return m_Entries.end(); }
	auto begin() const { return m_Entries.begin(); }
	auto end() const { return m_Entries.end(); }
	value_type &At(size_t index) { return m_Entries[index]; }
	const value_type &At(size_t index) const { return m_Entries[index]; }
	bool operator==(const OrderedMap &other) const { return m_Entries == other.m_Entries; }

private:
	std::vector<value_type> m_Entries;
	TextMap<size_t> m_Index;
};

} // namespace engine
