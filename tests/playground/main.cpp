// A second program over the same libraries: opens the scenes of tests/playground/content.

#include "game/program.h"
#include "tests/playground/playground.h"

int main(int count, char** values) {
    playground::registerClasses();
    return Kelmar::runProgram("playground", {values + 1, values + count}, "playground");
}
