#pragma once
// Small texts that this device keeps, by key: the last way of signing in, what was seen
// already. Each change is on disk when the call returns, and a kill at any moment leaves
// either the old value or the new one. One file in the user's folder holds them all.

#include <string>
#include <string_view>

namespace engine {

class Preferences {
public:
	static bool Has(std::string_view key);
	static std::string GetText(std::string_view key, std::string_view fallback = "");
	static void Set(std::string_view key, std::string_view value);
	static void Remove(std::string_view key);
	static void Clear();
};

} // namespace engine
