/*
 * Fills four lists with tips, one list for each subject, and keeps their texts in the current
 * language. The panel makes a HelpUI for each key of a subject, and from then on the tips renew
 * themselves.
 */
#include "game/shell/help_popup_ui_panel.h"

#include "rules/texts/help_info.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {

HelpUI::HelpUI(LocalizationKey key) {
    // The same function writes the first text and later ones. It owns the key, because it runs
    // again long after the constructor has ended.
    const auto show = [this, key = std::move(key)] { content_ = key.localized(); };
    show();
    onLocalizationReg_ = LocalizationController::instance()->OnLanguageChanged.register_(show);
}

HelpPopupUIPanel::HelpPopupUIPanel() {
    const std::pair<HelpSubclass, UISequence<HelpUI>*> lists[] = {{HelpSubclass::Gameplay, &gameplay_},
                                                                  {HelpSubclass::UI, &ui_},
                                                                  {HelpSubclass::Options, &options_},
                                                                  {HelpSubclass::Shop, &shop_}};
    for (const auto& [subject, list] : lists) {
        std::vector<Ref<HelpUI>> tips;
        for (const LocalizationKey& key : HelpInfoManager::instance()->get(subject).msgList)
            tips.push_back(std::make_shared<HelpUI>(key));
        list->setSequence(tips);
    }
    cancelBtn.setLeftClick([this] { hidePanel(); });
}

}  // namespace Kelmar::inline Hoardkeep
