#pragma once

#include "host/tables/config_info.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Every table of the game, in the order in which they are loaded.
std::vector<IConfigInfoLoader*> configTables();

}  // namespace Kelmar::inline Hoardkeep
