#include "rules/tower/elevator_info.h"

namespace Kelmar::inline Hoardkeep {

ElevatorRecord ElevatorRecord::atRest() const {
    ElevatorRecord record = *this;
    record.warehouseCurrentMoney += warehouseMoneyTransporting;
    record.warehouseMoneyHold = record.warehouseMoneyTransporting = 0;
    return record;
}

ElevatorManagerInfoManager::ElevatorManagerInfoManager()
    : ExcelConfigInfoManager([](const Ref<const ElevatorManagerInfo>& row) { return row->id; }) {}

}  // namespace Kelmar::inline Hoardkeep
