/*
 * Checks how sheet names lead to record types, with and without the fixed table.
 */
#include "core/kit/excel_parser.h"

#include <gtest/gtest.h>

TEST(ExcelParser, SheetsAreNamedLikeTheirRecordsOrByTheFixedTable)
{
	ExcelParser parser;
	EXPECT_EQ(parser.GetTypeList("UnitSpecStatus"), &RecordOf<UnitSpecStatus>());
	EXPECT_EQ(parser.GetTypeList("HullSpec"), &RecordOf<HullSpec>());
	EXPECT_EQ(parser.GetTypeList("Demo_ExcelClass"), &RecordOf<Demo_ExcelClass>());
	EXPECT_EQ(parser.GetTypeList("ShipSpecStatus"), nullptr);

	parser.StaticType = true;
	// The second request must find the first one's entry, or the list would hold two types at the
	// end.
	for(int i = 0; i < 2; ++i)
		EXPECT_EQ(parser.GetTypeList("ShipSpecStatus"), &RecordOf<UnitSpecStatus>());
	EXPECT_EQ(parser.GetTypeList("UnitSpecStatus"), nullptr);
	EXPECT_EQ(parser.TypeList.size(), 1u);
}
