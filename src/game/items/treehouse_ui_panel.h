#pragma once

#include "core/random.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/shell/currency_item_element.h"
#include "game/shell/decorations.h"
#include "game/shell/model_binders.h"
#include "observable/map/group.h"
#include "rules/items/treehouse_controller.h"
#include "ui/state_control.h"
#include "ui/timer.h"

namespace Kelmar::inline Hoardkeep {

// What a room shows: the board that says what it is good for, the building work, or the dragons who live there.
enum class RoomState { normal, upgrading, display };
BOOST_DESCRIBE_ENUM(RoomState, normal, upgrading, display)

// One room as its record has it. A changed record gets a new element.
class TreehouseRoomElement final : public StateButtonElement<RoomState> {
public:
    using Models = Ref<Seq<Ref<UISpineModelElement>>>;

    TreehouseRoomElement(Ref<const TreehouseRecord> record, const Models& models);
    void init();
    void celebrate() { celebration_.setAnimatorState("built"); }

private:
    void toggleRoom();
    void updateText();
    void showTimer();
    void setWatchButton(bool loaded);
    // The button can be used while the player has that much.
    void followBalance(ActiveButton& button, CurrencyType currency, const BigInt& cost);
    void onUpgradeButtonClicked();
    void onSkipButtonClicked();
    Ref<Future<bool>> onWatchAdButtonClicked();

    const Ref<const TreehouseRecord> record_;
    UISequence<UISpineModelElement> spineList_;
    Part<StateControl<int>> roomLevelState_{*this, "upgrading, display, normal"};
    Part<DateTimeTimer> timer_{*this, "timer"};
    SpriteElement timerFill_;
    Part<ActiveButton> watchButton_{*this, "watchButton"}, skipButton_{*this, "skipButton"},
        upgradeButton_{*this, "upgradeButton"};
    Part<UIElement> film_{watchButton_, "film"};
    Part<AutoPlayTweenElement> loading_{watchButton_, "loading", "loading", true};  // in the film's place
    Part<AnimatorElement> celebration_{*this, "celebration"};                       // of a room that is done
    Property<std::string> skipCost_{skipButton_, "cost"};
    Ref<Registration> balanceReg_, languageReg_;
};

// The tree with its six rooms. Whenever it opens, some of the player's dragons have moved into the finished rooms, and
// others wait below.
class TreehouseUIPanel final : public UIPanel<TreehouseUIPanel> {
public:
    TreehouseUIPanel();
    void showPanel() override;
    void hidePanel() override;

private:
    using Models = TreehouseRoomElement::Models;

    void followWork(TreehouseType type, const TreehouseRecord& room);
    void rollModels();
    // One of the dragons that have no place yet; none when there is no such dragon.
    Ref<UISpineModelElement> drawModel();
    bool hasFreeBed(const TreehouseRecord& room) const;
    bool moveIn(const TreehouseRecord& room);  // false when nobody is left

    Part<ButtonElement> cancelButton_{*this, "cancelButton"}, rosterButton_{*this, "room_roster"};
    TweenElement bgTween_;
    Part<CurrencyItems> currencies_{*this, "currencies"};
    Part<UIElementMap<TreehouseRoomElement>> rooms_{*this, "rooms"};

    std::vector<std::string> ownedDragons_;  // those without a place, in the order in which they get one
    Ref<MutableSeq<Ref<UISpineModelElement>>> galleryRoomModels_ = make<MutableSeq<Ref<UISpineModelElement>>>();
    UISequence<UISpineModelElement> galleryModelList_;
    Ref<MutableSeq<Pair<TreehouseType, Ref<UISpineModelElement>>>> modelSeq_ =
        make<MutableSeq<Pair<TreehouseType, Ref<UISpineModelElement>>>>();
    Ref<Group<TreehouseType, Ref<UISpineModelElement>>> modelOriGroup_;  // who lives in each room
    Ref<Group<TreehouseType, Ref<UISpineModelElement>>> modelGroup_;     // the same with the empty beds, mixed
    Random random_{"treehouse"};
    std::set<TreehouseType> building_;
    Ref<Registration> builtReg_;
};

class TreehouseState final : public ScreenState<TreehouseState, TreehouseUIPanel, HoardkeepState::UI_Treehouse> {
public:
    void physicalBackButton() override { goToState(HoardkeepState::UI_WorldMap); }

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
};

}  // namespace Kelmar::inline Hoardkeep
