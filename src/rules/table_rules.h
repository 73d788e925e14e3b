#pragma once

#include <string>
#include <vector>

namespace Kelmar::inline Hoardkeep {

// What the game takes for granted of its tables, beyond the columns of their rows: the first floor is free, levels have
// no gap, shares add up to 1. Tells every row that breaks a rule.
std::vector<std::string> brokenTableRules();

}  // namespace Kelmar::inline Hoardkeep
