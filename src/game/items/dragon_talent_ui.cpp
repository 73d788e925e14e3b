#include "game/items/dragon_talent_ui.h"

#include "core/format_text.h"
#include "core/number_pattern.h"
#include "engine/log.h"
#include "game/items/roster_popup_ui_panel.h"
#include "observable/map/operators.h"
#include "observable/monitors.h"
#include "rules/items/inventory_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

GalleryController& gallery() { return *GalleryController::instance(); }
InventoryController& inventory() { return *InventoryController::instance(); }

CostHandler::Costs costOf(const DragonTalentRecord& record) {
    return CostHandler::decodeCosts(record.levelUpCost(), record.dragonIndex);
}

std::string effectOf(const DragonTalentRecord& record, int level) {
    if (level > record.maxLevel()) return LocalizationKey("TrainingStationUI_Talent_MaxLevel").localized();
    return formatText(LocalizationKey("TrainingUI_Effect").localized(), record.info()->description.localized(),
                      formatNumber(record.increment() * static_cast<float>(level), "0.#%"));
}

}  // namespace

// A talent

DragonTalentUIElement::DragonTalentUIElement(const DragonTalentInfo& info) {
    skillIcon_.setSpriteName(info.getKey());
    notification_.setEnabled(false);
    max_ = info.maxLevel();
    setActive(false);
}

DragonTalentUIElement::DragonTalentUIElement(Ref<const DragonTalentRecord> record)
    : DragonTalentUIElement(*record->info()) {
    record_ = std::move(record);
    current_ = record_->level;
    const auto update = [this] {
        setActive(isOpen());
        notification_.setEnabled(record_->level < record_->maxLevel() && CostHandler::hasEnough(costOf(*record_)));
    };
    const DragonTalentRecord::Key before{record_->type, record_->tier - 1, record_->dragonIndex};
    unlockReg_ = Observable::monitor(*gallery().getTalentMap(record_->dragonIndex), before, update);
    notifyReg_ = Observable::onAnyChange(*inventory().dragonSoulItemMap, update);
    update();
}

bool DragonTalentUIElement::isOpen() const {
    if (record_->tier == 1) return true;
    const int before = record_->tier - 1;
    const auto* talent = gallery().talentRecordMap->tryGetValue({record_->type, before, record_->dragonIndex});
    return talent && (*talent)->level >= (*talent)->maxLevel();
}

// The page

DragonTalentUI::DragonTalentUI() {
    selectDragonBtn_.setLeftClick([this] { onSelectDragonClicked(); });
    for (const auto& info : DragonTalentInfoManager::instance()->allValues())
        defaultEmptyMap_->add(info->getKey(), make<DragonTalentUIElement>(*info));
    resetPanel();
}

void DragonTalentUI::resetPanel() {
    selectDragonBtn_.setCurrentState(ActiveInactiveState::inactive);
    name_ = LocalizationKey("TrainingUI_Choose").localized();
    hint_ = "";
    talentMap_.setMap(defaultEmptyMap_);
    specificCountLabelReg_ = generalCountLabelReg_ = {};
    dragonSoulItem_.setEnabled(false);
    wildSoulItem_.setEnabled(false);
    resetDetails();
}

void DragonTalentUI::onSelectDragonClicked() {
    RosterPopupUIPanel::instance()
        ->inquire(0, Awaken::Awaken1, false)
        ->onSuccess([this](const Ref<const DragonInfo>& info) { setUpPanel(*info); });
}

void DragonTalentUI::setUpPanel(const DragonInfo& info) {
    resetDetails();
    selectDragonBtn_.setInfo(info);
    name_ = info.displayName.localized();
    hint_ = LocalizationKey("TrainingUI_ChooseTalent").localized();
    selectDragonBtn_.setCurrentState(ActiveInactiveState::active);
    const auto records =
        Observable::reIndexBy(gallery().getTalentMap(info.dragonIndex),
                              [](const Ref<const DragonTalentRecord>& record) { return record->info()->getKey(); });
    talentMap_.setMap(Observable::mapValue(records, [this](const Ref<const DragonTalentRecord>& record) {
        auto talent = make<DragonTalentUIElement>(record);
        talent->setLeftClick([this, record] { setLevelUpPanel(*record); });
        return talent;
    }));

    const int index = info.dragonIndex;
    const auto rarity = static_cast<Rarity>(info.rarity);
    const auto countSpecific = [this, index] {
        dragonSoulItem_.write("count", toText(inventory().getSpecificSoulItemCount(index)));
    };
    const auto countGeneral = [this, rarity] {
        wildSoulItem_.write("count", toText(inventory().getGeneralSoulItemCount(rarity)));
    };
    specificCountLabelReg_ = Observable::monitor(*inventory().specificDragonSoulItemMap, index, countSpecific);
    generalCountLabelReg_ = Observable::monitor(*inventory().generalDragonSoulItemMap, rarity, countGeneral);
    countSpecific();
    countGeneral();
    const std::string icon = SoulItemElement::getBase(info)->iconName;
    costIcon_.setSpriteName(icon);
    dragonSoulItem_.setSpriteName(icon);
    for (SoulItemElement* souls : {&dragonSoulItem_, &wildSoulItem_}) {
        souls->rarity.setCurrentState(rarity);
        souls->setEnabled(true);
    }
}

void DragonTalentUI::setLevelUpPanel(const DragonTalentRecord& record) {
    const auto talents = gallery().getTalentMap(record.dragonIndex);
    onLevelUpReg_ =
        Observable::monitor(*talents, record.tripletKey(),
                            [this, talents](const DragonTalentRecord::Key& key, const Ref<const DragonTalentRecord>&,
                                            const Ref<const DragonTalentRecord>&) {
                                if (const auto* now = talents->tryGetValue(key)) return setDetails(**now);
                                engine::Log::error(formatText("Talent Not Found: Type : {0}, Tier: {1}, Dragon : {2}",
                                                              toText(key.a()), key.b(), key.c));
                            });
    setDetails(record);
}

void DragonTalentUI::setDetails(const DragonTalentRecord& record) {
    const auto info = record.info();
    skillIcon_.setSpriteName(info->getKey());
    skillIcon_.setEnabled(true);
    skill_ = info->displayName.localized();
    skillDescription_ = effectOf(record, record.level);
    nextSkill_ = LocalizationKey("TrainingStationUI_Talent_NextUpgrade").localized();
    nextSkillDescription_ = effectOf(record, record.level + 1);
    levelUpBtn_.setEnabled(record.level < record.maxLevel());
    if (record.level == record.maxLevel()) return;
    const auto cost = costOf(record);
    if (const auto souls = as<const DragonSoulCost>(cost.at(0))) cost_ = souls->amount;
    levelUpBtn_.setActive(CostHandler::hasEnough(cost));
    levelUpBtn_.setLeftClick([type = record.type, tier = record.tier, dragon = record.dragonIndex] {
        gallery().levelUpTalent(type, tier, dragon);
    });
}

void DragonTalentUI::resetDetails() {
    onLevelUpReg_ = {};
    skillIcon_.setEnabled(false);
    for (auto* text : {&skill_, &skillDescription_, &nextSkill_, &nextSkillDescription_}) *text = "";
    levelUpBtn_.setEnabled(false);
}

}  // namespace Kelmar::inline Hoardkeep
