#include "backend/catalogue.h"

#include <gtest/gtest.h>

TEST(Catalogue, ABundleCountsItsContentsAndTakesThePreferredPrice)
{
	CatalogItem box;
	box.ItemId = "Box";
	box.ItemClass = "Material";
	CatalogItem bundle;
	bundle.CustomData = R"({"SortOrder":"4","LimitType":"Daily","LimitCount":"2","ResourceIndex":"Pack_01"})";
	bundle.VirtualCurrencyPrices = {{"GO", 900}, {"DA", 30}};
	bundle.BundledItems = {"Box", "Unknown", "Box", "Box"};
	bundle.BundledCurrencies = {{"GO", 500}};

	const Bundle read = BundleClassify({box}, bundle);
	EXPECT_EQ(read.SortOrder, 4);
	EXPECT_EQ(read.LimitCount, 2);
	EXPECT_EQ(read.Price, 30u);
	ASSERT_EQ(read.Contents.size(), 3u);
	EXPECT_EQ(read.Contents[0].ItemClass, "Material");
	EXPECT_EQ(read.Contents[0].Count, 3u);
	EXPECT_EQ(read.Contents[2].ItemClass, "Money");
}
