#pragma once

#include "game/items/character_views.h"
#include "game/shell/question.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

// One tier of dragons.
class AwakenTabElement : public StateButtonElement<ActiveInactiveState> {
public:
    Part<StateControl<Awaken>> awaken{*this, "awaken"};
};

// All dragons that there are, one tier at a time; those that the player has never had are shadows. Whoever opens it
// wants the player to pick one of them, or to look around.
class RosterPopupUIPanel final : public AnimatedPopupPanel<RosterPopupUIPanel> {
public:
    using Dragon = Ref<const DragonInfo>;

    RosterPopupUIPanel();
    // The dragon that the player picks. Fails when the popup is closed without, or opened for somebody else. Tabs lead
    // from `awaken` to the higher tiers; a `diffFromMax` above 1 leaves the highest ones out.
    Ref<Future<Dragon>> inquire(int diffFromMax, Awaken awaken, bool showTabs);
    void inspect();
    void cleanUp() override;

private:
    void setupPanel(const std::string& titleKey, int diffFromMax, Awaken awaken, bool showTabs);
    void onSelectTab(Awaken awaken);
    void updateTabs(Awaken highest);
    void updateCollected();

    Property<std::string> title_{*this, "title"};
    Part<ButtonElement> backBtn_{*this, "backBtn"};
    Part<ScrollRectElement> scrollRect_{*this, ""};
    Part<UISequence<AwakenTabElement>> tabsUI_{*this, "tabs"};
    Part<UISequence<CharacterStateIconElement>> gachaList_{*this, "GachaList"}, invasionList_{*this, "InvasionList"};
    const Ref<MutableSeq<Ref<AwakenTabElement>>> tabs_ = make<MutableSeq<Ref<AwakenTabElement>>>();
    std::map<std::string, Ref<CharacterStateIconElement>> icons_;  // by the dragon's id
    std::map<std::pair<DragonCategory, Awaken>, std::vector<Ref<CharacterStateIconElement>>> groups_;
    Question<Dragon> question_;
    Procedure<Dragon> currBtnAction_;
    Ref<Registration> collectionReg_, unlockAwakenReg_;
};

}  // namespace Kelmar::inline Hoardkeep
