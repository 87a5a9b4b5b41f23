#pragma once
// How a bundle of the back end's catalogue reads: what it costs and what is in it.

#include "services/backend_client.h"

struct BundleContent {
	std::string ItemClass; // "Money" for currencies
	std::string Id;
	unsigned Count = 0;
};

struct Bundle {
	int SortOrder = 0;
	std::string LimitType;
	int LimitCount = 0;
	std::string ResourceIndex;
	std::string Tag;
	unsigned Price = 0; // in the first currency, of those that the game prefers, in which it is sold
	std::vector<BundleContent> Contents;
};

Bundle BundleClassify(const std::vector<CatalogItem> &catalogue, const CatalogItem &item);
