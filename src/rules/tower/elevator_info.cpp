#include "rules/tower/elevator_info.h"

namespace Kelmar::inline Hoardkeep {

ElevatorManagerInfoManager::ElevatorManagerInfoManager()
    : ExcelConfigInfoManager([](const Ref<const ElevatorManagerInfo>& row) { return row->id; }) {}

}  // namespace Kelmar::inline Hoardkeep
