/*
 * Keys the table of floors by row and that of eggs by level.
 */
#include "rules/tower/egg_info.h"

namespace Kelmar::inline Hoardkeep {

EggRowInfoManager::EggRowInfoManager() : ExcelConfigInfoManager(&EggRowInfo::row) {}
EggLevelInfoManager::EggLevelInfoManager() : ExcelConfigInfoManager(&EggLevelInfo::level) {}

}  // namespace Kelmar::inline Hoardkeep
