#include "rules/features.h"

#include "rules/texts/help_info.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

template <class... Table>
std::vector<IConfigInfoLoader*> tables() {
    return {Table::instance().get()...};
}

}  // namespace

std::vector<IConfigInfoLoader*> configTables() { return tables<LocalizationInfoManager, HelpInfoManager>(); }

}  // namespace Kelmar::inline Hoardkeep
