#pragma once

#include <string>
#include <vector>

namespace Kelmar::inline Hoardkeep {

// What a program over the game's libraries does: reads its command line, opens a scene, plays, and gives the exit code.
int runProgram(const std::string& name, const std::vector<std::string>& arguments, const std::string& scene);

}  // namespace Kelmar::inline Hoardkeep
