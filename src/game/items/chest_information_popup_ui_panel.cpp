#include "game/items/chest_information_popup_ui_panel.h"

#include "core/number_pattern.h"

namespace Kelmar::inline Hoardkeep {

ChestInfoItemElement::ChestInfoItemElement(const ChestRewardList& row) : StateControl(row.rewardTier) {
    write("percentage", formatNumber(row.percentage, "P2"));
}

ChestInformationPopupUIPanel::ChestInformationPopupUIPanel() {
    confirmButton_.setLeftClick([this] { cleanUpAndHide(); });
}

void ChestInformationPopupUIPanel::inquire(ChestTier tier) {
    const auto info = ChestInfoManager::instance()->get(tier);
    std::vector<Ref<ChestInfoItemElement>> rows;
    for (const ChestRewardList& row : info->rewards) rows.push_back(make<ChestInfoItemElement>(row));
    infoList_.setSequence(rows);
    state_.setCurrentState(tier);
    count_ = info->rollTimes;
    scrollRect_.scrollToTop();
    showPanel();
}

}  // namespace Kelmar::inline Hoardkeep
