#include "game/features.h"

// The screens of signing in, cloud saves and advertisements.
namespace Kelmar::inline Hoardkeep {

void addAccount(Features&) {}

}  // namespace Kelmar::inline Hoardkeep
