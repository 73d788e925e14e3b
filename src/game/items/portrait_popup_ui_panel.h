#pragma once

#include "game/shell/model_binders.h"
#include "rules/items/dragon_info.h"
#include "ui/panel_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

// One tier of a dragon: a shadow until the player has owned it, then a button that shows it.
class AwakenSelectionElement : public SpriteElement {
public:
    void setEnabled(bool masked) override;

    Part<ButtonElement> button{*this, ""};
};

// A dragon or manager, large, with a greeting that a touch repeats. Who has just joined greets by itself, and stays for
// a moment whatever is tapped. While a draw is shown the draw decides when it ends.
class PortraitPopupUIPanel final : public AnimatedPopupPanel<PortraitPopupUIPanel> {
public:
    PortraitPopupUIPanel();
    // Takes the place of whoever is shown.
    void showPortrait(const Ref<const BaseCharacterInfo>& info);
    void introduce(const Ref<const BaseCharacterInfo>& newcomer);
    bool hasJustCome() const;
    void showPanel() override;
    void hidePanel() override;
    void cleanUp() override;

private:
    void setDetails();
    void setStagesPreviewIcon(int dragonIndex);
    void onTouchedSpine();
    void backButtonClicked();

    Part<UISpineModelElement> spineModel_{*this, ""};
    Part<ButtonElement> backButton_{*this, "backButton"}, touchPanel_{*this, "touchPanel"};
    Part<StateControl<Rarity>> rarity_{*this, ""}, awakenMasks_{*this, "awakenMasks"};
    Part<StateControl<Awaken>> awaken_{*this, "awaken"};
    Part<AwakenSelectionElement> awaken0_{awakenMasks_, "Awaken0"}, awaken1_{awakenMasks_, "Awaken1"};
    Property<std::string> name_{*this, "name"}, greetings_{*this, "greetings"};
    Ref<const BaseCharacterInfo> characterInfo_;
    double introducedAt_ = -1;
};

}  // namespace Kelmar::inline Hoardkeep
