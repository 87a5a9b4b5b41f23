/*
 * Checks how raw catalogue entries turn into the records the game works with, with no running game
 * behind them. Each test fills in an entry by hand, its custom fields as JSON text with the
 * numbers in quotes, and compares what is read out of it.
 */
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
	// Box stands three times and becomes one content with Count 3. Unknown isn't among the items
	// handed over but still keeps a place, and the 500 GO come last as Money, which makes three
	// contents.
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

TEST(Catalogue, AnItemReadsAsAMaterial)
{
	CatalogItem item;
	item.ItemId = "Resource_301";
	item.Tags = {"Resource", "Rare"};
	item.CustomData = R"({"SortOrder":"7","Grade":"3","SimpleResourceIndex":"Small","ResourceIndex":"Large",)"
	                  R"("ComposeCount":"5","NextComposeIndex":"Resource_302"})";
	item.UsageCount = 2;

	const MaterialStatus material = MaterialOf(item);
	EXPECT_EQ(material.Index, "Resource_301");
	EXPECT_EQ(material.Type, "Resource");
	EXPECT_EQ(material.SortOrder, 7);
	EXPECT_EQ(material.Grade, 3);
	EXPECT_EQ(material.ImageResource, "Small");
	EXPECT_EQ(material.Image_Large, "Large");
	EXPECT_EQ(material.ComposeIndex, "Resource_302");
	EXPECT_EQ(material.ComposeCount, 5);
	// The custom data has no such field, and a missing one reads as empty text.
	EXPECT_EQ(material.Interaction, "");
	EXPECT_EQ(material.UseableCount, 2);
}
