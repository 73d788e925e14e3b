/*
 * Tells whether a floor is free of rocks; a clearing that never began, with its start at the
 * minimum, doesn't count as done.
 */
#include "rules/tower/floor_record.h"

namespace Kelmar::inline Hoardkeep {

bool FloorRecord::isUnblocked() const {
    return status != FloorStatus::Blocked || (startUnblockTime != DateTime::minimum() && !isActive());
}

}  // namespace Kelmar::inline Hoardkeep
