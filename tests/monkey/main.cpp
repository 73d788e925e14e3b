// The game with a hand that taps on whatever it finds. `tests/monkey.py` leads it.

#include "game/program.h"
#include "tests/monkey/books.h"
#include "tests/monkey/hand.h"
#include "tests/monkey/traveller.h"

int main(int count, char** values) {
    Kelmar::addHandVerbs();
    Kelmar::addBookVerb();
    Kelmar::addTravelVerb();
    return Kelmar::runProgram("monkey", {values + 1, values + count}, "main");
}
