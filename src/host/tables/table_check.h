#pragma once

#include "host/tables/config_info.h"

namespace TorqEngine {

// Sees every value in a table's rows, to follow what it refers to. What it throws is reported with the value's place.
using LookAtValue = std::function<void(const Type& type, const void* value)>;

// Looks through the file of a table and reports every row that the game could not read or would drop, and every column
// that is missing: only optional ones may be left out. Returns the number of faults.
int checkTable(const IConfigInfoLoader& table, std::string_view text, const LookAtValue& look);

}  // namespace TorqEngine
