#pragma once
// The options as the device's own store keeps them: fewer fields than the back end has, in an order of their own.

#include "core/records/option_data.h"

class OptionDataSaveType {
public:
	static std::string Write(const OptionData &options); // one JSON object
	// What counts is what the back end keeps: reading gives a blank record, whatever was written.
	static OptionData Read(std::string_view) { return {}; }
};
