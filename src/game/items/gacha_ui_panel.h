#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/shell/currency_item_element.h"
#include "game/shell/decorations.h"
#include "rules/flow/notify_controller.h"
#include "rules/items/gacha_controller.h"
#include "ui/control_elements.h"
#include "ui/element_collections.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// The hall where dragons hatch.
class GachaState final : public UIPanelGameState<GachaState> {
public:
    void physicalBackButton() override;
    bool isForNest() const { return isForNest_; }  // the player came from one that is to be filled

private:
    HoardkeepState gameState() const override { return HoardkeepState::UI_Gacha; }
    MenuUIType showMenuUI() const override { return MenuUIType::None; }
    UIPanelElement* myPanel() const override;
    bool enableMainCamera() const override { return false; }
    bool allowTutorial() const override { return true; }
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
    void onExit(HoardkeepState nextState) override;

    bool isForNest_ = false;
};

// One kind of egg with its price, and the one that an advertisement pays each day.
class GachaButtonElement final : public UIElement {
public:
    explicit GachaButtonElement(const Ref<const GachaInfo>& gachaInfo);

private:
    void startGacha(bool free);
    void startFreeGacha();
    void setGachaBtnState();
    void setFreeGachaBtnState();

    const Ref<const GachaInfo> gachaInfo_;
    Part<StateControl<std::string>> gachaType_{*this, "", gachaInfo_->gachaID};
    Part<StateButtonElement<ActiveInactiveState>> gachaBtn_{*this, "button"};
    Part<ButtonElement> freeGachaBtn_{*this, "freeGachaBtn"};
    Ref<Registration> onDailyLimitChangeReg_, availableReg_;
};

// Draws a dragon and lets it hatch: the dragon is the player's at once, the egg takes its time, and a tap skips it.
// Then the portrait introduces the dragon until the next tap.
class GachaUIPanel final : public UIPanel<GachaUIPanel> {
public:
    static constexpr float animationDuration = 4.2f;

    GachaUIPanel();
    bool startGacha(const std::string& gachaID, bool free);  // false when there is no draw; the player is told why
    bool isGacha() const { return isGacha_; }                // until the dragon has been met
    void onClickGachaResult();
    void resetGachaAnimation();
    void toggleUIBtns(bool interactable) { canvasUIGroup_.setInteractable(interactable); }

private:
    void showGachaResult(const Ref<const DragonInfo>& dragon);
    void onSkipClick(const Ref<const DragonInfo>& dragon);

    Part<UIElementMap<GachaButtonElement>> gachaBtnUISeq_{*this, "gachaButtons"};
    Part<AnimatorElement> gachaAnimation_{*this, ""};
    Part<SpriteElement> gachaEgg_{*this, "gachaEgg"};
    Part<ButtonElement> rosterBtn_{*this, "rosterBtn"};
    Part<NotifierElement> notifier_{rosterBtn_, "notifier", NotifyController::GALLERY};
    Part<CanvasGroupElement> canvasUIGroup_{*this, ""};
    Part<ButtonElement> cancelBtn_{*this, "cancel"}, skipBtn_{*this, "skipBtn"};
    ShopButton plusIAPBtn_;  // the same in each currency
    std::vector<Ref<CurrencyItemElement>> currencyUIs_;
    bool isGacha_ = false;
    TaskCancelAction skipBtnSchedule_;
};

}  // namespace Kelmar::inline Hoardkeep
