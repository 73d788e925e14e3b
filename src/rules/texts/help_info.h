#pragma once

#include "core/localized_exception.h"
#include "host/tables/config_info.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

enum class HelpSubclass { Gameplay, UI, Options, Shop };
BOOST_DESCRIBE_ENUM(HelpSubclass, Gameplay, UI, Options, Shop)

// The tips on one subject, in the order in which they are shown.
struct HelpInfo {
    HelpSubclass subclass{};
    std::vector<LocalizationKey> msgList;
};
BOOST_DESCRIBE_STRUCT(HelpInfo, (), (subclass, msgList))

class HelpInfoManager final : public ExcelConfigInfoManager<HelpSubclass, HelpInfo, HelpInfoManager> {
public:
    HelpInfoManager() : ExcelConfigInfoManager(&HelpInfo::subclass) {}
    bool recalculateExcel() const override { return false; }
};

}  // namespace Kelmar::inline Hoardkeep
