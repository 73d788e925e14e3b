#include "game/menu/language_popup_ui_panel.h"

#include "game/shell/confirmation_popup_ui_panel.h"
#include "rules/save/auto_save_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {

LanguageOptionUI::LanguageOptionUI(CustomSystemLanguage sl) : sl_(sl) {
    language_ = LocalizationHelper::toLocalizedString(sl);
    chooseBtn_.setLeftClick([this] { onLanguageOptionChosen(); });
}

void LanguageOptionUI::setLanguageChosen(CustomSystemLanguage current) {
    chooseBtn_.setCurrentState(activeIf(sl_ == current));
    chooseBtn_.setInteractable(sl_ != current);
}

void LanguageOptionUI::onLanguageOptionChosen() const {
    ConfirmationPopupUIPanel::instance()
        ->inquire("Message_ConfirmChangeLanguage", "Yes", ConfirmationType::Notification)
        ->onSuccess([language = sl_](ConfirmationResponse response) {
            if (response == ConfirmationResponse::Confirm) LanguagePopupUIPanel::instance()->setLanguage(language);
        });
}

LanguagePopupUIPanel::LanguagePopupUIPanel() {
    cancelButton_.setLeftClick([this] { hidePanel(); });
    std::vector<Ref<LanguageOptionUI>> options;
    for (const auto language : LocalizationInfoManager::supportedLanguage())
        options.push_back(make<LanguageOptionUI>(language));
    listLanguage_.setSequence(options);
}

void LanguagePopupUIPanel::showPanel() {
    listLanguage_.forEach([](const Ref<LanguageOptionUI>& option) {
        option->setLanguageChosen(LocalizationInfoManager::systemLanguage());
    });
    AnimatedPopupUIPanelElement::showPanel();
}

void LanguagePopupUIPanel::setLanguage(CustomSystemLanguage language) {
    LocalizationInfoManager::setLanguage(language, true);
    cleanUpAndHide();
    AutoSaveController::instance()->saveAndRestart();
}

}  // namespace Kelmar::inline Hoardkeep
