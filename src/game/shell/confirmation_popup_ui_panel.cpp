#include "game/shell/confirmation_popup_ui_panel.h"

#include "core/localized_exception.h"
#include "engine/log.h"
#include "online/ad_service.h"

namespace Kelmar::inline Hoardkeep {

ConfirmationPopupUIPanel::ConfirmationPopupUIPanel() {
    attach(confirmationType_);
    confirmButton.setLeftClick([this] { answer(ConfirmationResponse::Confirm); });
    cancelButton.setLeftClick([this] { answer(ConfirmationResponse::Cancel); });
    watchButton.setLeftClick([this] { return watch(); });
}

ConfirmationPopupUIPanel::Answer ConfirmationPopupUIPanel::inquire(const std::string& messageKey,
                                                                   const std::string& confirmKey, ConfirmationType type,
                                                                   bool watchEnable) {
    return inquireCustomMessage(LocalizationKey(messageKey).localized(), confirmKey, type, watchEnable);
}

ConfirmationPopupUIPanel::Answer ConfirmationPopupUIPanel::inquireCustomMessage(const std::string& message,
                                                                                const std::string& confirmKey,
                                                                                ConfirmationType type,
                                                                                bool watchEnable) {
    return question_.ask(ConfirmationResponse::Cancel, [&] {
        confirmationType_.setCurrentState(type);
        message_ = message;
        title_ = toText(type);
        confirm_ = LocalizationKey("General_Button_" + confirmKey).localized();
        watchButton.setEnabled(watchEnable);
        showPanel();
    });
}

ConfirmationPopupUIPanel::Answer ConfirmationPopupUIPanel::inquireException(const Exception& error,
                                                                            const std::string& confirmKey) {
    if (const auto* meant = error.as<LocalizedException>())
        return inquireCustomMessage(meant->message(), confirmKey, ConfirmationType::Error);
    engine::Log::exception(error);
    return inquire("Exception_Generic", confirmKey, ConfirmationType::Error);
}

void ConfirmationPopupUIPanel::answer(ConfirmationResponse response) {
    hidePanel();
    question_.answer(response);
}

// Whoever doesn't watch to the end may choose again.
Ref<Future<bool>> ConfirmationPopupUIPanel::watch() {
    const auto film = Service<IAdService>::get().showRewardedAd();
    film->onComplete([self = refTo(this), asked = question_.future()](const Validation<bool>& watched) {
        if (!watched.hasException() && watched.value() && asked && !asked->isCompleted())
            self->answer(ConfirmationResponse::Watch);
    });
    return film;
}

}  // namespace Kelmar::inline Hoardkeep
