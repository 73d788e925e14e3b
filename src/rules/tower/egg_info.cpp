#include "rules/tower/egg_info.h"

namespace Kelmar::inline Hoardkeep {

EggRowInfoManager::EggRowInfoManager()
    : ExcelConfigInfoManager([](const Ref<const EggRowInfo>& row) { return row->row; }) {}
EggLevelInfoManager::EggLevelInfoManager()
    : ExcelConfigInfoManager([](const Ref<const EggLevelInfo>& row) { return row->level; }) {}

}  // namespace Kelmar::inline Hoardkeep
