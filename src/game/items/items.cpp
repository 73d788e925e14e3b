#include "game/features.h"

// The screens of dragons, what they wear, where they live, and what is drawn.
namespace Kelmar::inline Hoardkeep {

void addItems(Features&) {}

}  // namespace Kelmar::inline Hoardkeep
