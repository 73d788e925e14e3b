/*
 * Chooses a tier's currency and a currency's icon, and keys the worlds by their id.
 */
#include "rules/tower/world_info.h"

#include "engine/log.h"

namespace Kelmar::inline Hoardkeep {

CurrencyType AwakenExtension::toCurrencyType(Awaken awaken) {
    if (awaken == Awaken::Awaken0) return CurrencyType::Soft0;
    if (awaken == Awaken::Awaken1) return CurrencyType::Soft1;
    // MAX_AWAKEN ends here too, being a count and not a tier.
    throw ArgumentError("not handled type: " + toText(awaken));
}

std::string WorldInfo::getCurrencyImage() const {
    if (currency == CurrencyType::Soft1) return "icon_soft1";
    // Logged but not fatal: the Soft0 icon is shown instead.
    if (currency != CurrencyType::Soft0) engine::Log::error("not supported currency type");
    return "icon_soft0";
}

WorldInfoManager::WorldInfoManager() : ExcelConfigInfoManager(&WorldInfo::worldID) {}

}  // namespace Kelmar::inline Hoardkeep
