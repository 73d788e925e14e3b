#include "rules/tower/bank_info.h"

namespace Kelmar::inline Hoardkeep {

BankManagerInfoManager::BankManagerInfoManager()
    : ExcelConfigInfoManager([](const Ref<const BankManagerInfo>& row) { return row->id; }) {}

}  // namespace Kelmar::inline Hoardkeep
