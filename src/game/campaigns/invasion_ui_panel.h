#pragma once

#include "game/campaigns/invasion_views.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/items/character_views.h"
#include "game/shell/model_binders.h"
#include "rules/campaigns/invasion_controller.h"

namespace Kelmar::inline Hoardkeep {

enum class InvasionUIState { overview, region, expanded, shop, tutorial, leaderboard };
BOOST_DESCRIBE_ENUM(InvasionUIState, overview, region, expanded, shop, tutorial, leaderboard)

enum class RegionUIState { Inactive, Active, Cleared, Preparation };
BOOST_DESCRIBE_ENUM(RegionUIState, Inactive, Active, Cleared, Preparation)

// A region on the map, with an egg or the dragon who leads the way there.
class RegionItemUI final : public StateControl<RegionUIState> {
public:
    explicit RegionItemUI(const RegionRecord& region);
    void playTokenAnimation() { write(BinderProperty::animatorPlayProperty, true); }

private:
    Part<ButtonElement> regionButton_{*this, ""};
    Part<StateControl<RegionState>> eggFrame_{*this, "eggFrame"};
    Part<UIElement> bossIcon_{eggFrame_, "bossIndicator"}, preparationIcon_{eggFrame_, "preparationIndicator"};
    Part<UISpineModelElement> eggSpine_{eggFrame_, "eggSpine"}, dragonSpine_{eggFrame_, "dragonSpine"};
};

// A place for a dragon in a region.
class RegionStationedDragonElement final : public StateControl<ActiveInactiveState> {
public:
    explicit RegionStationedDragonElement(const Guid& dragon);  // an empty id leaves it empty

private:
    Part<SubUIElement<CharacterIconElement>> icon_{*this, ""};
};

// One region from near by: how the eggs fall, and who breaks them. Between two settlements of the damage the countdown
// makes them fall smoothly.
class InvasionRegionUI : public UIElement {
public:
    InvasionRegionUI();
    void showRegion(int regionIndex);
    void onClickClose();

private:
    void setupPanel(int regionIndex);
    void setUpQuietRegion();
    void setRegion(const RegionRecord& record);
    void showHatched(const RegionRecord& record);
    void onProgressTimerChange(float secondsLeft);
    void onProgressTimerUp();
    void clearModels();
    void onClickDeploy();

    Part<TweenElement> tween_{*this, ""};
    Part<ButtonElement> cancelBtn_{*this, "cancel"}, deployBtn_{*this, "deployButton"};
    Part<UISequence<RegionStationedDragonElement>> dragonUIList_{*this, "dragon_list"};
    Property<std::string> regionName_{*this, "regionName"}, totalDps_{*this, "totalDps"},
        dragonCount_{*this, "dragonCount"}, eggHealth_{*this, "eggHealth"}, eggHatchPerHour_{*this, "eggHatchPerHour"};
    Part<StateControl<ActiveInactiveState>> eggDetails_{*this, "eggDetails", ActiveInactiveState::active};
    Property<std::string> eggHatched_{eggDetails_, "eggHatched"}, eggCount_{eggDetails_, "eggCount"};
    Part<SpriteElement> currentFill_{eggDetails_, "currentFill"};
    Part<UIElement> reward_{eggDetails_, "reward"}, egg_{eggDetails_, "egg"};
    Property<BigInt> rewardAmount_{reward_, "reward"};
    Part<UISpineModelElement> eggSpine_{egg_, "eggSpine"};
    Part<CountdownTimer> progressTimer_{eggDetails_, "progressTimer"};
    Property<std::string> progressTimerText_{progressTimer_, "progressTimer"};

    int currentRegionIndex_ = 0;
    BigInt initialEggCount_, currentEggCount_;  // that are left: at the last settlement, and now
    double totalTimerSeconds_ = 0;
    Ref<Registration> onRegionRecordUpdated_;
};

// The map of the invasion, as a whole and from nearer by, its regions, its shop and its leaderboard. As long as the
// invasion isn't open, neither is this.
class InvasionUIPanel final : public UIPanel<InvasionUIPanel> {
public:
    InvasionUIPanel();
    void showPanel() override;
    void goToState(InvasionUIState state);
    void setUpRegionDetails(int regionIndex);
    void onClickCancel();  // one step back, in the end to the world map

private:
    struct Overview : UIElement {
        Part<ButtonElement> mapButton{*this, "overviewMapButton"};
        Part<UISequence<RegionItemUI>> list{mapButton, "overviewList"};
    };
    struct Expanded : UIElement {
        Part<UISequence<RegionItemUI>> list{*this, "expandedList"};
    };

    void updateRegion(int regionIndex);
    // The tokens of a region that has been cleared fly as soon as the map is to be seen.
    void enqueueInvasionRewardAnimation(int regionIndex);
    void playRewardAnimations(UISequence<RegionItemUI>& list);
    void setUpTimer();
    void onTimerUp();
    void requestUsername();
    void saveUsername(const std::string& name);

    Part<StateControl<InvasionUIState>> state_{*this, ""};
    Part<ButtonElement> cancelBtn_{*this, "cancel"}, tutorialBtn_{*this, "tutorialButton"},
        shopButton_{*this, "shopButton"}, leaderboardButton_{*this, "leaderboardButton"};
    Part<StateControl<ActiveInactiveState>> timerState_{*this, "timerState"};
    Part<CountdownTimer> timer_{timerState_, "timer"};
    Property<std::string> token_{*this, "token"};
    Property<int> score_{*this, "score"}, cleared_{*this, "cleared"};
    Part<Overview> overview_{*this, "overview"};
    Part<Expanded> expanded_{*this, "expanded"};
    Part<InvasionRegionUI> region_{*this, "region"};
    Part<InvasionShopUI> shop_{*this, "shop"};
    Part<InvasionLeaderboardUI> leaderboard_{*this, "leaderboard"};
    Part<InvasionTutorialUI> tutorial_{*this, "tutorial"};

    // One record for each region of the map, at the place of its index.
    const Ref<MutableSeq<Ref<const RegionRecord>>> regionSeq_ = make<MutableSeq<Ref<const RegionRecord>>>();
    std::vector<int> animationQueue_;  // regions whose tokens haven't flown yet
    RegistrationGroup regs_;
};

class InvasionState final : public ScreenState<InvasionState, InvasionUIPanel, HoardkeepState::UI_Invasion> {
public:
    void physicalBackButton() override { goToState(HoardkeepState::UI_WorldMap); }

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
};

}  // namespace Kelmar::inline Hoardkeep
