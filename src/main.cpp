// The game. `hoardkeep --help` lists what a run can be told.

#include "game/program.h"

int main(int count, char** values) { return Kelmar::runProgram("hoardkeep", {values + 1, values + count}, "main"); }
