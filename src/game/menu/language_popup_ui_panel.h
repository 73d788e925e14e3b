#pragma once

#include "rules/texts/language.h"
#include "ui/element_collections.h"
#include "ui/panel_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// One language by its own name. The one that the game speaks can't be chosen again.
class LanguageOptionUI final : public UIElement {
public:
    explicit LanguageOptionUI(CustomSystemLanguage sl);
    void setLanguageChosen(CustomSystemLanguage current);

private:
    void onLanguageOptionChosen() const;

    const CustomSystemLanguage sl_;
    Property<std::string> language_{*this, "language"};
    Part<StateButtonElement<ActiveInactiveState>> chooseBtn_{*this, "chooseBtn"};
};

// All languages of the game. With another one the game begins anew, so that every screen speaks it.
class LanguagePopupUIPanel final : public AnimatedPopupPanel<LanguagePopupUIPanel> {
public:
    LanguagePopupUIPanel();
    void showPanel() override;
    void setLanguage(CustomSystemLanguage language);

private:
    Part<ButtonElement> cancelButton_{*this, "cancelButton"};
    Part<UISequence<LanguageOptionUI>> listLanguage_{*this, "language_list"};
};

}  // namespace Kelmar::inline Hoardkeep
