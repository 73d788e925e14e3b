#pragma once

#include "game/shell/model_binders.h"
#include "game/tower/tower_widgets.h"
#include "rules/money/currency.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/modifiers.h"

namespace Kelmar::inline Hoardkeep {

// The view of a place with levels and a manager: the bank, or the elevator with its warehouse. It shows one world at a
// time and follows that world's record, the manager who sits there, and what the next level costs. Its state is the
// world's currency.
class WorkplaceUIPanel : public StateControl<CurrencyType> {
public:
    virtual void clear() { registrations_.unregister(), managerReg_ = {}; }

protected:
    WorkplaceUIPanel(CharacterType manager, const std::string& place);

    template <class Record, class Modifier>
    void follow(const std::string& mapID, const UserProfileController::Records<std::string, Record>& records,
                const TowerModifiers::Current<Modifier>& modifier) {
        mapID_ = mapID;
        showWorld();
        updateRecord(*records->at(mapID));
        registrations_ +=
            Observable::monitorNewValue(*records, mapID, [this](const Ref<const Record>& now) { updateRecord(*now); });
        registrations_ += Observable::onAnyChange(*modifier, [this] { updateNotifier(); });
    }
    const std::string& mapID() const { return mapID_; }

    virtual int highestLevel() const = 0;
    virtual BigInt nextLevelCost() const = 0;
    virtual void onLevelUp(int /*level*/) {}
    virtual void onClickManager() = 0;
    virtual void onClickUpgrade() = 0;

    Part<StateButtonElement<ActiveInactiveState>> managerButton;

private:
    void showWorld();
    void updateRecord(const GameRecord& record);
    void updateManager(Guid id);
    void showManager(const Ref<const CharacterItem>& manager);
    void updateNotifier();
    void onClickManagerSkill();

    const CharacterType managerType_;
    Part<UISpineModelElement> manager_{managerButton, "figure"};
    Part<LevelUpButtonElement> upgradeButton_;
    Part<SkillButtonElement> managerSkillButton_;
    Part<UIElement> skillActiveFx_{*this, "fx_active_skill_1"};

    std::string mapID_;
    int level_ = 0;
    Guid managerID_;
    std::string clip_;  // that the manager plays
    RegistrationGroup registrations_;
    Ref<Registration> managerReg_;
};

}  // namespace Kelmar::inline Hoardkeep
