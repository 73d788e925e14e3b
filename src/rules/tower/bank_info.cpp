/*
 * Keys the table of bank managers by each row's id.
 */
#include "rules/tower/bank_info.h"

namespace Kelmar::inline Hoardkeep {

BankManagerInfoManager::BankManagerInfoManager() : ExcelConfigInfoManager(&BankManagerInfo::id) {}

}  // namespace Kelmar::inline Hoardkeep
