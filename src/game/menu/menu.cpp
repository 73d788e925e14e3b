#include "game/features.h"

// The screens of the bars around the tower, and the screens that look over all of it.
namespace Kelmar::inline Hoardkeep {

void addMenu(Features&) {}

}  // namespace Kelmar::inline Hoardkeep
