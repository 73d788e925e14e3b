/*
 * Keeps one icon for each dragon in the game and shows those of a single tier in two lists, gacha
 * and invasion. The constructor builds the icons once and files them by category and tier; after
 * that, choosing a tab just switches which groups the lists show. A click runs whatever
 * currBtnAction_ holds: inquire makes it answer question_, inspect makes it open a portrait,
 * cleanUp empties it. Registrations on the gallery keep tabs and icons in step with the player's
 * progress.
 */
#include "game/items/roster_popup_ui_panel.h"

#include "core/scheduling/scheduler.h"
#include "game/items/portrait_popup_ui_panel.h"
#include "observable/monitors.h"
#include "rules/flow/notify_controller.h"
#include "rules/items/gallery_controller.h"

namespace Kelmar::inline Hoardkeep {

RosterPopupUIPanel::RosterPopupUIPanel() {
    PromiseLogging::mute(typeid(Dragon));  // to leave without a choice is no fault
    backBtn_.setLeftClick([this] { cleanUpAndHide(); });
    tabsUI_.setSequence(tabs_);

    DragonInfoManager::Rows dragons = DragonInfoManager::instance()->allValues();
    // Lowest rarity first; within a rarity the higher dragonIndex first, as (2, -7) sorts before
    // (2, -3). The groups filled below inherit this order.
    std::sort(dragons.begin(), dragons.end(), [](const Dragon& a, const Dragon& b) {
        return std::pair(a->rarity, -a->dragonIndex) < std::pair(b->rarity, -b->dragonIndex);
    });
    for (const Dragon& info : dragons) {
        const auto icon = make<CharacterStateIconElement>();
        icon->enableLockedDetails(true);
        icon->setInfo(*info);
        icon->setLeftClick([this, info] {
            // The local copy keeps the function alive while it runs, even if the call replaces or
            // empties currBtnAction_.
            if (const auto act = currBtnAction_) act(info);
        });
        icons_[info->id] = icon;
        groups_[{info->category, info->awaken}].push_back(icon);
    }

    const auto& gallery = *GalleryController::instance();
    updateCollected();
    updateTabs(gallery.unlockedAwakenVar->getValue());
    collectionReg_ = Observable::onAnyChange(*gallery.collectionSet, [this] { updateCollected(); });
    unlockAwakenReg_ =
        gallery.unlockedAwakenVar->explicitHandle([this](const Awaken& highest) { updateTabs(highest); });
}

void RosterPopupUIPanel::updateCollected() {
    const auto& collected = *GalleryController::instance()->collectionSet;
    for (const auto& [id, icon] : icons_) icon->setCurrentState(activeIf(collected.contains(id)));
}

void RosterPopupUIPanel::updateTabs(Awaken highest) {
    const int count = static_cast<int>(highest) + 1;
    tabs_->clearUntilRemaining(count);
    while (tabs_->count() < count) {
        const auto tab = make<AwakenTabElement>();
        // Read before the add, so a tab's tier equals its index, which onSelectTab and setupPanel
        // rely on. With highest at 2, the tiers are 0, 1 and 2.
        const auto awaken = static_cast<Awaken>(tabs_->count());
        tab->awaken.setCurrentState(awaken);
        tab->setLeftClick([this, awaken] { onSelectTab(awaken); });
        tabs_->add(tab);
    }
}

void RosterPopupUIPanel::onSelectTab(Awaken awaken) {
    tabsUI_.forEachIdx([awaken](int tier, const Ref<AwakenTabElement>& tab) {
        const bool selected = tier == static_cast<int>(awaken);
        tab->setInteractable(!selected);
        tab->setCurrentState(activeIf(selected));
    });
    gachaList_.setSequence(groups_[{DragonCategory::Gacha, awaken}]);
    invasionList_.setSequence(groups_[{DragonCategory::Invasion, awaken}]);
}

void RosterPopupUIPanel::setupPanel(const std::string& titleKey, int diffFromMax, Awaken awaken, bool showTabs) {
    title_ = LocalizationKey(titleKey).localized();
    tabsUI_.setEnabled(showTabs);
    tabsUI_.forEachIdx([&](int tier, const Ref<AwakenTabElement>& tab) {
        // With four tabs, a diffFromMax of 1 allows tiers up to 3, and 2 stops at tier 2; 0 cuts
        // nothing off either.
        tab->setEnabled(tier >= static_cast<int>(awaken) && tier <= tabs_->count() - diffFromMax);
    });
    onSelectTab(awaken);
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.01f, [this] { scrollRect_.scrollToTop(); });
}

Ref<Future<RosterPopupUIPanel::Dragon>> RosterPopupUIPanel::inquire(int diffFromMax, Awaken awaken, bool showTabs) {
    return question_.ask(Error("Expired Inquiry"), [&] {
        setupPanel("GalleryUI_Choose", diffFromMax, awaken, showTabs);
        // Kept after this call, so it captures just this; the setup around it borrows the
        // arguments by reference and has to run before inquire returns.
        currBtnAction_ = [this](const Dragon& info) {
            hidePanel();
            question_.answer(info);
        };
        showPanel();
    });
}

void RosterPopupUIPanel::inspect() {
    // The action is about to be replaced, so an earlier asker could no longer get a pick; their
    // question ends here.
    question_.answer(Error("Expired Inquiry"));
    NotifyController::instance()->deactivateNotifier(NotifyController::GALLERY);
    setupPanel("GalleryUI_Inspect", 0, Awaken::Awaken0, true);
    currBtnAction_ = [](const Dragon& info) { PortraitPopupUIPanel::instance()->showPortrait(info); };
    showPanel();
}

void RosterPopupUIPanel::cleanUp() {
    currBtnAction_ = {};
    question_.answer(Error("Force Clean Up"));
}

}  // namespace Kelmar::inline Hoardkeep
