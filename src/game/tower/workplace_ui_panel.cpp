/*
 * Keeps the view of a workplace in step with one world's record, its manager and its currency.
 * `follow` starts it: `showWorld` wipes what the last world left, `updateRecord` fills in the new
 * one, and from then on monitors call the same update methods. `level_`, `managerID_` and `clip_`
 * remember what is shown, so that a change in one of them doesn't redo the others.
 */
#include "game/tower/workplace_ui_panel.h"

#include "rules/items/inventory_controller.h"
#include "rules/tower/world_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

std::string clipFor(SkillState skill) {
    if (skill == SkillState::activated) return "Skill";
    return skill == SkillState::cooldown ? "Rest" : "Idle";
}

}  // namespace

WorkplaceUIPanel::WorkplaceUIPanel(CharacterType manager, const std::string& place)
    : managerButton(*this, enumName(manager) + "Placeholder"),
      managerType_(manager),
      upgradeButton_(*this, "btn_lv_" + place),
      managerSkillButton_(*this, "btn_skill_" + place) {
    managerButton.setLeftClick([this] { onClickManager(); });
    upgradeButton_.setLeftClick([this] {
        manager_.playAnimation("Happy", false);
        onClickUpgrade();
    });
    managerSkillButton_.setLeftClick([this] { onClickManagerSkill(); });
    // "Happy" plays once and then gives way to the loop. `clip_` is read only then, so a skill
    // that has changed in the meantime shows its new clip.
    manager_.setAnimationEndCallBack([this](const std::string& clip) {
        if (clip == "Happy") manager_.playAnimation(clip_, true);
    });
}

void WorkplaceUIPanel::showWorld() {
    // Virtual, so a derived panel lets go of the last world here too.
    clear();
    const CurrencyType currency = currencyOf(mapID_);
    setCurrentState(currency);
    // Two worlds may be at the same level. Without the reset, `updateRecord` would take the new
    // one for unchanged and leave the button alone.
    level_ = 0;
    updateManager({});
    registrations_ +=
        Observable::monitor(*UserProfileController::instance()->currencyMap, currency, [this] { updateNotifier(); });
}

void WorkplaceUIPanel::updateRecord(const GameRecord& record) {
    if (record.characterID != managerID_) updateManager(record.characterID);
    // Stores the new level and compares the old one: 4 to 5 goes on, 5 to 5 stops here.
    if (std::exchange(level_, record.level) == record.level) return;
    upgradeButton_.setCurrentLevel(level_, level_ >= highestLevel());
    onLevelUp(level_);
    updateNotifier();
}

void WorkplaceUIPanel::updateNotifier() {
    const BigInt& balance = UserProfileController::instance()->currencyMap->at(currentState());
    // The level is tested first, so no cost is asked for beyond the highest one.
    upgradeButton_.setNotifier(level_ < highestLevel() && balance >= nextLevelCost());
}

void WorkplaceUIPanel::updateManager(Guid id) {
    managerID_ = id;
    // Dropped before the search, or changes of the manager who has left would still be shown.
    managerReg_ = {};
    const auto& characters = InventoryController::instance()->characterMap;
    const auto* found = characters->tryGetValue(id);
    // An id that isn't found, or a character of another type, leaves the place empty.
    const bool there = found && (*found)->characterType() == managerType_;
    managerButton.setCurrentState(activeIf(there));
    managerSkillButton_.setEnabled(there);
    skillActiveFx_.setEnabled(false);
    if (!there) return;
    // The model is set once for each manager; later changes of his go through `showManager` alone.
    manager_.setModel((*found)->info()->modelPath);
    showManager(*found);
    managerReg_ = Observable::monitorNewValue(
        *characters, id, [this](const Ref<const CharacterItem>& manager) { showManager(manager); });
}

void WorkplaceUIPanel::showManager(const Ref<const CharacterItem>& manager) {
    clip_ = clipFor(manager->skillState);
    manager_.playAnimation(clip_, true);
    managerSkillButton_.show(manager);
    skillActiveFx_.setEnabled(manager->skillState == SkillState::activated);
}

void WorkplaceUIPanel::onClickManagerSkill() {
    const auto outcome = InventoryController::instance()->invokeCharacterSkill(managerID_);
    // A refusal is only logged, and the view stays as it is.
    if (outcome.hasException()) engine::Log::error(outcome.toString());
}

}  // namespace Kelmar::inline Hoardkeep
