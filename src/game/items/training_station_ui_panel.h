#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/items/character_views.h"
#include "game/items/dragon_talent_ui.h"
#include "game/items/sort_buttons.h"
#include "game/shell/model_binders.h"
#include "observable/map/observable_set.h"

namespace Kelmar::inline Hoardkeep {

// A dragon that can be picked, with the number of its pick. It follows the list of picks.
class SelectDragonUIIcon final : public CharacterIconElement {
public:
    SelectDragonUIIcon(const DragonItem& dragon, const Ref<ObservableSet<Guid>>& picks);

    const Guid itemID;
    void setSelected(int index);  // below 0: not picked
    bool isSelected() const { return overlay_.enabled(); }
    void toggleOverlay() { overlay_.setEnabled(!isSelected()); }

private:
    Part<StateControl<Rarity>> overlay_{*this, "selectedOverlay"};
    Ref<Registration> pickReg_;
};

// The kind of dragon that is to awaken: a plus until the player has chosen one.
class AwakenPortrait : public StateButtonElement<ActiveInactiveState> {
public:
    AwakenPortrait() { resetPortrait(); }
    void setupPortrait(const DragonInfo& info);
    void resetPortrait();

private:
    Part<StateControl<Rarity>> portraitRarity_{*this, "rarity"};
    Part<UISpineModelElement> uiSpine_{*this, "uiSpine"};
};

// Where dragons grow. Several of a kind awaken as a single one of the next tier, dragons that nobody needs become
// souls, and souls pay for talents. All of it opens with the second tier. Whatever was picked is forgotten when the
// player leaves.
class TrainingStationUIPanel final : public UIPanel<TrainingStationUIPanel> {
public:
    enum class UIState { selection, awaken, transformation, talent, tutorial, awakenAnimation };
    BOOST_DESCRIBE_NESTED_ENUM(UIState, selection, awaken, transformation, talent, tutorial, awakenAnimation)

    TrainingStationUIPanel();
    void showPanel() override;
    void hidePanel() override;

private:
    // One of the three uses: a card on the first page, closed until the second tier is open.
    struct UseButton : StateButtonElement<ActiveInactiveState> {
        void unlock(bool open);
        Part<UIElement> blocked{*this, "blocked"};
    };

    void goToState(UIState state);
    void goToTutorialState(UIState state);
    void cancel();

    void selectAwakenDragon();
    void setCandidates(const std::vector<Ref<const DragonItem>>& dragons);
    void setMaxDragonCount(int count);
    void onClickDragon(Guid dragon);
    void onClickAutoSelect();
    void onClickSort();
    void onPicksChanged();
    Ref<UIElement> setSoulSlot(Guid dragon) const;

    void onClickConfirm();
    void transform(const std::vector<Guid>& dragons);
    void awaken(const std::vector<Guid>& dragons);
    void playAwakenAnimation(const Ref<const DragonInfo>& awakened, int copies);
    void showAwakenResult(const Ref<const DragonInfo>& awakened);
    void awakenCleanUp();

    Part<StateControl<UIState>> uiState_{*this, ""};
    Part<ButtonElement> cancelButton_{*this, "cancel"}, tutorialButton_{*this, "tutorialButton"};
    Part<UseButton> awakenButton_{*this, "awakenButton"}, transformationButton_{*this, "transformationButton"},
        talentButton_{*this, "talentButton"};
    Property<int> requiredLevel_{*this, "requiredLevel", GalleryController::UNLOCK_AWAKEN_REQUIRE_LV};
    Ref<Registration> unlockReg_;

    // Picking dragons
    Part<AwakenPortrait> selectDragonPortrait_{*this, "selectDragon"};
    Ref<const DragonInfo> dragonInfo_;  // the kind that is to awaken
    Ref<MutableSeq<Ref<const DragonItem>>> dragonSeq_ = make<MutableSeq<Ref<const DragonItem>>>();  // as they are shown
    Ref<ObservableSet<Guid>> picks_ = make<ObservableSet<Guid>>();
    int maxDragonCount_ = 0;
    Part<AutoExpandingUISequence<SelectDragonUIIcon>> dragonList_{*this, "dragonList"};
    Part<UISequence<UIElement>> soulList_{*this, "soulList"};
    Part<UIElement> emptyIcon_{*this, "emptyIcon"}, sortings_{*this, "sortings"};
    Property<std::string> emptyHint_{emptyIcon_, "hint"};
    SortButtons sortButtons_;
    Part<ButtonElement> autoSelectButton_{*this, "autoSelectButton"}, clearButton_{*this, "clearButton"};
    Part<StateButtonElement<UIState>> confirmButton_{*this, "confirmButton"};
    Property<std::string> count_{confirmButton_, "count"}, max_{confirmButton_, "max"};
    Ref<Registration> picksReg_;

    Part<DragonTalentUI> dragonTalent_{*this, "talent"};

    // What each use is good for
    Part<StateControl<UIState>> tutorialState_{*this, "tutorial"};
    Part<ScrollRectElement> scrollRect_{tutorialState_, ""};
    Part<TweenElement> tween_{tutorialState_, ""};
    Part<ButtonElement> awakenPageButton_{tutorialState_, "awakenButton"},
        transformationPageButton_{tutorialState_, "transformationButton"},
        talentPageButton_{tutorialState_, "talentButton"};

    Part<AnimatorElement> awakenAniElement_{*this, "awakenAnimation"};
    Part<UISpineModelElement> awakenItem_{awakenAniElement_, "awakenItem"}, awakened_{awakenAniElement_, "awakened"};
    Part<ButtonElement> skipBtn_{awakenAniElement_, "skipBtn"};
    TaskCancelAction skipBtnSchedule_;
};

class TrainingStationState final
    : public ScreenState<TrainingStationState, TrainingStationUIPanel, HoardkeepState::UI_TrainingStation> {
public:
    void physicalBackButton() override { goToStateIfCurrentState(HoardkeepState::UI_WorldMap); }
};

}  // namespace Kelmar::inline Hoardkeep
