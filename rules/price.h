#pragma once
// What something costs, in one resource or several. Works on the records in force.

#include <algorithm>
#include <string_view>
#include <vector>

#include "rules/resources.h"

struct ResourcePrice {
	std::string_view Index;
	int Count;
};
using Price = std::vector<ResourcePrice>; // no resource stands in it twice

inline bool CanPay(const Price &price)
{
	return std::ranges::all_of(price, [](const ResourcePrice &part) { return ResourceCount(part.Index) >= part.Count; });
}

// All of it in its order, or nothing.
inline bool Pay(const Price &price, DateTime utcNow)
{
	if(!CanPay(price))
		return false;
	for(const ResourcePrice &part : price)
		ChangeResource(ResourceStack(part.Index), -part.Count, false, utcNow);
	return true;
}
