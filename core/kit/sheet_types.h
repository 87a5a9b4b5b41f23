#pragma once
// Finds the record type that the rows of a design sheet are read into, by the sheet's name.

#include "core/records/common.h"

class SheetTypes {
public:
	// None when the name means no record.
	const RecordType *GetTypeList(const std::string &typeName);
	// Takes a sheet of the fixed table into the list, once.
	void SetTypeList(const std::string &typeName);

	std::vector<const RecordType *> TypeList;
	bool StaticType = false; // sheets are named by the fixed table, not like their records
	bool DebugCheck = false;
};
