#pragma once

#include "game/items/character_views.h"
#include "rules/items/gallery_controller.h"

namespace Kelmar::inline Hoardkeep {

// One talent in one tier. It opens when the tier before it has nothing more to teach, and wears a red dot while its
// next level can be paid, open or not.
class DragonTalentUIElement final : public ActiveButton {
public:
    explicit DragonTalentUIElement(const DragonTalentInfo& info);  // of no dragon: closed
    explicit DragonTalentUIElement(Ref<const DragonTalentRecord> record);

private:
    bool isOpen() const;

    Part<SpriteElement> skillIcon_{*this, ""}, notification_{*this, "notification"};
    Part<AutoPlayTweenElement> tween_{notification_, "", "notification", true};
    Property<int> current_{*this, "current"}, max_{*this, "max"};
    Ref<const DragonTalentRecord> record_;
    Ref<Registration> unlockReg_, notifyReg_;
};

// The talents of one dragon, which both of its tiers share, and the lesson that the player has touched.
class DragonTalentUI : public UIElement {
public:
    DragonTalentUI();
    void resetPanel();  // no dragon is chosen

private:
    void onSelectDragonClicked();
    void setUpPanel(const DragonInfo& info);
    void setLevelUpPanel(const DragonTalentRecord& record);
    void setDetails(const DragonTalentRecord& record);
    void resetDetails();

    Part<CharacterStateButtonElement> selectDragonBtn_{*this, "selectDragonBtn"};
    Property<std::string> name_{*this, "name"};  // of the dragon, or the request to choose one
    Property<std::string> hint_{*this, "hint"};  // stands where the lesson will be
    Part<UIElementMap<DragonTalentUIElement>> talentMap_{*this, ""};
    Ref<MutableMap<std::string, Ref<DragonTalentUIElement>>> defaultEmptyMap_ =
        make<MutableMap<std::string, Ref<DragonTalentUIElement>>>();
    Part<SoulItemElement> dragonSoulItem_{*this, "dragonSoulItem"}, wildSoulItem_{*this, "wildSoulItem"};

    Part<SpriteElement> skillIcon_{*this, "skillIcon"};
    Property<std::string> skill_{*this, "skill"}, skillDescription_{*this, "skillDescription"},
        nextSkill_{*this, "nextSkill"}, nextSkillDescription_{*this, "nextSkillDescription"};
    Part<ActiveButton> levelUpBtn_{*this, "levelUpBtn"};
    Part<SpriteElement> costIcon_{levelUpBtn_, "icon"};
    Property<int> cost_{levelUpBtn_, "cost"};

    Ref<Registration> specificCountLabelReg_, generalCountLabelReg_, onLevelUpReg_;
};

}  // namespace Kelmar::inline Hoardkeep
