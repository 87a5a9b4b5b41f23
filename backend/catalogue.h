#pragma once
// How entries of the back end's catalogue read: bundles, with what they cost and what is in them, and materials.

#include "core/records/catalogue.h"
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

// The material that an entry sells, named in the player's language.
MaterialStatus MaterialOf(const CatalogItem &item);
