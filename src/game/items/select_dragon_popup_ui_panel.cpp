/*
 * Lets the player choose up to a set number of dragons from a list and hands the choice to whoever
 * asked. inquire copies the offer into showSet_ and the first choice into dragonItemSet_, and
 * refreshDragonSeq turns both into sorted rows. Clicks on rows and the two bulk buttons go through
 * select, which changes the set and its row together so that they agree. Confirming answers the
 * question with the set, cleaning up fails it.
 */
#include "game/items/select_dragon_popup_ui_panel.h"

#include "rules/items/inventory_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Dragon = Ref<const DragonItem>;

bool contains(const std::vector<Dragon>& dragons, const Dragon& dragon) {
    return std::find(dragons.begin(), dragons.end(), dragon) != dragons.end();
}

// Counts the whole inventory, so a dragon that is not on offer can also be the one that stays.
int ownedDragons() { return InventoryController::instance()->dragonMap->count(); }

}  // namespace

SelectDragonItemUI::SelectDragonItemUI(const SelectDragonItem& row) {
    const DragonItem& dragon = *row.dragonItem;
    checkmark_.setEnabled(row.selected);
    characterIconButton_.setInfo(*dragon.info());
    characterIconButton_.setCurrentState(ActiveInactiveState::active);
    write("level", dragon.level);
    write("name", dragon.info()->displayName.localized());
    write("dps", dragon.getDps().toString());
    write("rate", LocalizationInfoManager::instance()->secondsUnit());
}

// The sort callback must not run during construction, as the sets it reads are declared after
// sortButtons_. The SortButtons constructor merely stores it.
SelectDragonPopupUIPanel::SelectDragonPopupUIPanel()
    : sortButtons_(*this, Sorting::DPSDOWN, [this] { refreshDragonSeq(); }) {
    PromiseLogging::mute(typeid(Dragons));  // to leave without an answer is no fault
    cancelBtn_.setLeftClick([this] { cleanUpAndHide(); });
    autoSelectBtn_.setLeftClick([this] { onClickAutoSelectBtn(); });
    unselectAllBtn_.setLeftClick([this] { onClickUnselectAllBtn(); });
    confirmBtn_.setLeftClick([this] { onClickConfirmBtn(); });
    dragonItemList_.setSequence(dragonItemSeq_, [this](const SelectDragonItem& row) {
        auto line = make<SelectDragonItemUI>(row);
        line->setLeftClick([this, row] { onClickTower(row); });
        return line;
    });
}

Ref<Future<SelectDragonPopupUIPanel::Dragons>> SelectDragonPopupUIPanel::inquire(int maxCount, const Dragons& selected,
                                                                                 const Dragons& dragonItems,
                                                                                 bool displaySelectedOnTop,
                                                                                 bool preventUsingAllDragons) {
    return question_.ask(Error("Force CleanUp"), [&] {
        dragonItemSet_ = selected;
        showSet_ = dragonItems;
        // Those already chosen need a row to be unselected. With A and B chosen and B and C on
        // offer, the list holds B, C and A.
        for (const Dragon& dragon : selected)
            if (!contains(showSet_, dragon)) showSet_.push_back(dragon);
        max_ = maxUnitCount_ = maxCount;
        displaySelectedFirst_ = displaySelectedOnTop;
        preventUsingAllDragons_ = preventUsingAllDragons;
        confirmBtn_.setInteractable(true);
        showCount();
        changeSorting();
        showPanel();
    });
}

void SelectDragonPopupUIPanel::cleanUp() {
    dragonItemSet_.clear();
    showSet_.clear();
    dragonItemSeq_->clear();
    question_.answer(Error("Force CleanUp"));
}

void SelectDragonPopupUIPanel::changeSorting() {
    sortButtons_.update();
    refreshDragonSeq();
}

void SelectDragonPopupUIPanel::refreshDragonSeq() {
    std::vector<SelectDragonItem> rows;
    for (const Dragon& dragon : TowerHelper::sortBy(showSet_, sortButtons_.sortingMethod()))
        rows.push_back({dragon, contains(dragonItemSet_, dragon), static_cast<int>(dragonItemSet_.size())});
    // Stable, so both halves keep the chosen sorting: A b C d with b and d selected becomes b d A
    // C. A click alone moves no row, since select updates it in place.
    if (displaySelectedFirst_)
        std::stable_partition(rows.begin(), rows.end(), [](const SelectDragonItem& row) { return row.selected; });
    dragonItemSeq_->replaceWith(rows);
    dragonItemList_.write(BinderProperty::scrollValueProperty, 0);
}

void SelectDragonPopupUIPanel::onClickTower(const SelectDragonItem& row) {
    if (!row.selected && static_cast<int>(dragonItemSet_.size()) >= maxUnitCount_) return;
    select(row, !row.selected);
    confirmBtn_.setInteractable(!preventUsingAllDragons_ || static_cast<int>(dragonItemSet_.size()) < ownedDragons());
}

void SelectDragonPopupUIPanel::select(const SelectDragonItem& row, bool selected) {
    if (selected)
        dragonItemSet_.push_back(row.dragonItem);
    else
        std::erase(dragonItemSet_, row.dragonItem);
    // indexOf compares whole rows, count included, so row has to equal what the sequence holds
    // now. It may belong to the click handler of the line being replaced; do not read it after the
    // update.
    dragonItemSeq_->update(dragonItemSeq_->indexOf(row), {row.dragonItem, selected, row.count});
    showCount();
}

void SelectDragonPopupUIPanel::onClickAutoSelectBtn() {
    // With room for 6 and 5 owned, preventUsingAllDragons_ gives a ceiling of 4. The loop thus
    // never adds the last dragon, for which onClickTower would close the confirm button.
    const int ceiling = preventUsingAllDragons_ ? std::min(maxUnitCount_, ownedDragons() - 1) : maxUnitCount_;
    for (int i = 0; i < dragonItemSeq_->count() && static_cast<int>(dragonItemSet_.size()) < ceiling; ++i)
        if (const SelectDragonItem row = dragonItemSeq_->at(i); !row.selected) select(row, true);
}

void SelectDragonPopupUIPanel::onClickUnselectAllBtn() {
    for (int i = 0; i < dragonItemSeq_->count(); ++i)
        if (const SelectDragonItem row = dragonItemSeq_->at(i); row.selected) select(row, false);
    confirmBtn_.setInteractable(true);
}

// The rows stay, as the popup remains open until the asker closes it. The exchange empties the
// member before the answer is delivered, and an empty choice is a valid answer.
void SelectDragonPopupUIPanel::onClickConfirmBtn() {
    showSet_.clear();
    question_.answer(std::exchange(dragonItemSet_, {}));  // last: the answer may lead to the next question
}

}  // namespace Kelmar::inline Hoardkeep
