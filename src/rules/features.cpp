#include "rules/features.h"

#include "rules/items/dragon_info.h"
#include "rules/texts/help_info.h"
#include "rules/texts/localization.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/egg_info.h"
#include "rules/tower/elevator_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

template <class... Table>
std::vector<IConfigInfoLoader*> tables() {
    return {Table::instance().get()...};
}

}  // namespace

std::vector<IConfigInfoLoader*> configTables() {
    return tables<BankLevelInfoManager, BankManagerInfoManager, ElevatorLevelInfoManager, ElevatorManagerInfoManager,
                  EggLevelInfoManager, EggRowInfoManager, DragonInfoManager, DragonLevelInfoManager,
                  DragonTalentInfoManager, WorldInfoManager, LocalizationInfoManager, HelpInfoManager,
                  TowerPriceInfoManager>();
}

}  // namespace Kelmar::inline Hoardkeep
