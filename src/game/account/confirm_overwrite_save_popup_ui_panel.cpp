/*
 * Shows a cloud save and a local one side by side and turns the player's clicks into one answer.
 * `inquire` fills both halves and opens the panel; clicks on a save go through `select`, which
 * keeps the choice and the look of the buttons in step. The future ends through `answer`, either
 * with the confirmed choice or with `Cancel` after a second question.
 */
#include "game/account/confirm_overwrite_save_popup_ui_panel.h"

#include "rules/flow/shell_service.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using enum ConfirmOverwriteResponse;

// By the running game, for both saves.
bool isAwakenUnlocked(Awaken awaken) {
    // Owning one dragon of the awakening is enough; otherwise a single unlocked world that belongs
    // to it decides.
    if (InventoryController::instance()->dragonAwakenGroup->at(awaken)->count() > 0) return true;
    for (const auto& [mapID, world] : *UserProfileController::instance()->worldRecordMap)
        if (world->unlocked && WorldInfoManager::instance()->get(mapID)->awaken == awaken) return true;
    return false;
}

// Saves hold "1.5aa (20", money and what comes in each second.
std::string withUnit(const std::string& money) {
    // Closes the bracket the save leaves open: with "s" as the unit, "1.5aa (20" becomes "1.5aa
    // (20/s)". Empty text stays empty, or a lone "/s)" would show.
    return money.empty() ? money : money + "/" + LocalizationInfoManager::instance()->secondsUnit() + ")";
}

}  // namespace

void PlayerProgressElement::setData(const StatisticDisplay& display) {
    timestamp_ = display.TimeStamp;
    dragon_ = display.DragonCount;
    floorLv_ = display.UnlockedWorldCount;
    soft0Amount_ = withUnit(display.Soft0);
    const bool isOpen = isAwakenUnlocked(Awaken::Awaken1);
    soft1_.setEnabled(isOpen);
    if (isOpen) soft1_.soft1Amount = withUnit(display.Soft1);
}

ConfirmOverwriteSavePopupUIPanel::ConfirmOverwriteSavePopupUIPanel() {
    confirmButton_.setLeftClick([this] { answer(selectedSave_); });
    cancelButton_.setLeftClick([this] { cancel(); });
    cloudSaveButton_.setLeftClick([this] { select(Cloud); });
    localSaveButton_.setLeftClick([this] { select(Local); });
    select(Cancel);
}

Ref<Future<ConfirmOverwriteResponse>> ConfirmOverwriteSavePopupUIPanel::inquire(const StatisticDisplay& cloudRecord,
                                                                                const StatisticDisplay& localRecord) {
    return question_.ask(Cancel, [&] {
        // The panel is reused, so the choice of the last time must go before it shows again.
        select(Cancel);
        cloud_.setData(cloudRecord);
        local_.setData(localRecord);
        showPanel();
    });
}

// `Cancel` stands for neither of them.
void ConfirmOverwriteSavePopupUIPanel::select(ConfirmOverwriteResponse save) {
    using enum ActiveInactiveState;
    selectedSave_ = save;
    for (const auto& [button, meaning] :
         {std::pair<SaveButton*, ConfirmOverwriteResponse>{&cloudSaveButton_, Cloud}, {&localSaveButton_, Local}}) {
        button->setCurrentState(save == meaning ? active : inactive);
        // The chosen save can't be clicked again: after `Cloud`, only the local button and the
        // confirm button react.
        button->setInteractable(save != meaning);
    }
    confirmButton_.setCurrentState(save == Cancel ? inactive : active);
    confirmButton_.setInteractable(save != Cancel);
}

void ConfirmOverwriteSavePopupUIPanel::cancel() {
    // Declining needs a second confirmation; with another response the panel stays open and keeps
    // its selection. `self` holds the panel until then.
    Service<IPopups>::get()
        .inquire("Message_ConfirmNotOverwrite", "Yes", ConfirmationType::Error)
        ->onSuccess([self = refTo(this)](ConfirmationResponse response) {
            if (response == ConfirmationResponse::Confirm) self->answer(Cancel);
        });
}

void ConfirmOverwriteSavePopupUIPanel::answer(ConfirmOverwriteResponse response) {
    hidePanel();
    question_.answer(response);
}

}  // namespace Kelmar::inline Hoardkeep
