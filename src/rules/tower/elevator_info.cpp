/*
 * Keys the elevator managers by id and works out the elevator's record with no transporter under
 * way.
 */
#include "rules/tower/elevator_info.h"

namespace Kelmar::inline Hoardkeep {

ElevatorRecord ElevatorRecord::atRest() const {
    ElevatorRecord record = *this;
    // The hold isn't added, as it is still part of warehouseCurrentMoney: 100 there, 30 of it
    // held, and 20 transporting give 120.
    record.warehouseCurrentMoney += warehouseMoneyTransporting;
    record.warehouseMoneyHold = record.warehouseMoneyTransporting = 0;
    return record;
}

ElevatorManagerInfoManager::ElevatorManagerInfoManager() : ExcelConfigInfoManager(&ElevatorManagerInfo::id) {}

}  // namespace Kelmar::inline Hoardkeep
