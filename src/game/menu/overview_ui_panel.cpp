#include "game/menu/overview_ui_panel.h"

#include "core/number_pattern.h"
#include "core/scheduling/scheduler.h"
#include "engine/log.h"
#include "game/items/portrait_popup_ui_panel.h"
#include "observable/monitors.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

UserProfileController& profile() { return *UserProfileController::instance(); }
InventoryController& inventory() { return *InventoryController::instance(); }
IdleCashController& idleCash() { return *IdleCashController::instance(); }

}  // namespace

void OverviewCharacterItemElement::showFloor(const FloorRecord& floor) {
    followCharacter(inventory().dragonMap, floor.characterID);
    followIncome(idleCash().idleCashOfAllFloor, floor.mapID, [this, key = floor.key()] {
        const BigIntFloat income = idleCash().getFloorIdleCashRate(key.key, key.value);
        const BigIntFloat all = idleCash().getFloorTotalIdleCashRate(key.key);
        updateIncomeLabel(income, income.isZero() ? 0 : BigIntFloat::divideToFloat01(income, all));
    });
}

void OverviewCharacterItemElement::showElevator(const std::string& mapID) {
    followStation(profile().elevatorRecordMap, mapID, inventory().elevatorManagerMap);
    followIncome(idleCash().idleCashOfEachElevator, mapID,
                 [this, mapID] { updateIncomeLabel(idleCash().getElevatorIdleCashRate(mapID), 0); });
}

void OverviewCharacterItemElement::showBank(const std::string& mapID) {
    followStation(profile().bankRecordMap, mapID, inventory().bankManagerMap);
    followIncome(idleCash().idleCashOfEachBank, mapID,
                 [this, mapID] { updateIncomeLabel(idleCash().getBankIdleCashRate(mapID), 0); });
}

template <class Records, class Items>
void OverviewCharacterItemElement::followStation(const Records& records, const std::string& mapID,
                                                 const Items& managers) {
    const auto show = [this, managers](const auto& record) {
        followCharacter(managers, record->characterID);
        level_ = record->level;
    };
    show(records->at(mapID));
    recordReg_ = Observable::monitorUpdateOnly(*records, mapID, [show](const auto& now, const auto& before) {
        if (now->characterID != before->characterID || now->level != before->level) show(now);
    });
}

template <class Items>
void OverviewCharacterItemElement::followCharacter(const Items& characters, Guid id) {
    characterReg_ = {};
    const auto* character = characters->tryGetValue(id);
    setCurrentState(activeIf(character));
    if (!character) return;
    updateCharacter(*character);
    characterReg_ =
        Observable::monitorNewValue(*characters, id, [this](const auto& changed) { updateCharacter(changed); });
}

void OverviewCharacterItemElement::updateCharacter(const Ref<const CharacterItem>& item) {
    const auto info = item->info();
    characterIcon_.setInfo(*info);
    characterIcon_.setLeftClick([info] { PortraitPopupUIPanel::instance()->showPortrait(info); });
    skillPanel_.updateItem(item);
    name_ = info->displayName.localized();
    if (const auto dragon = as<const DragonItem>(item)) level_ = dragon->level;
}

void OverviewCharacterItemElement::followIncome(const Ref<Map<std::string, BigIntFloat>>& rates,
                                                const std::string& mapID, Procedure<> update) {
    const CurrencyType currency = currencyOf(mapID);
    currencyType_.setCurrentState(currency);
    incomeRegs_.unregister();
    incomeRegs_ += Observable::monitor(*rates, mapID, update);
    incomeRegs_ += Observable::monitor(*idleCash().totalMultiplierMap, currency, update);
    update();
}

void OverviewCharacterItemElement::updateIncomeLabel(const BigIntFloat& income, float share) {
    income_ = income.toString();
    percentage_ = formatNumber(share, "P2");
    sec_ = LocalizationInfoManager::instance()->secondsUnit();
}

OverviewUIPanel::OverviewUIPanel() {
    cancelButton_.setLeftClick([] { OverviewState::instance()->physicalBackButton(); });
    activateButton_.setLeftClick([this] { onActivateButtonClicked(); });
    floorList_.setSequence(unlockedFloorSeq_, [](const Ref<const FloorRecord>& floor) {
        const auto item = make<OverviewCharacterItemElement>();
        item->showFloor(*floor);
        return item;
    });
    activateButton_.setActive(false);
}

void OverviewUIPanel::showPanel() {
    const std::string& mapID = profile().mapID();
    bankManagerDisplay_.showBank(mapID);
    elevatorManagerDisplay_.showElevator(mapID);
    followFloors(mapID);
    const auto update = [this] { updateActivateButton(); };
    onCharactersRegs_ += Observable::onAnyChange(*inventory().bankManagerMap, update);
    onCharactersRegs_ += Observable::onAnyChange(*inventory().elevatorManagerMap, update);
    onCharactersRegs_ += Observable::onAnyChange(*inventory().dragonMap, update);
    updateActivateButton();
    AnimatedUIPanelElement::showPanel();
    // Once the rows have their places.
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.07f, [this] { scrollRect_.scrollToTop(); });
}

void OverviewUIPanel::hidePanel() {
    AnimatedUIPanelElement::hidePanel();
    onCharactersRegs_.unregister();
    onFloorRecordChangeReg_ = {};
    unlockedFloorSeq_->clear();
}

void OverviewUIPanel::followFloors(const std::string& mapID) {
    using Floor = Ref<const FloorRecord>;
    const auto& floors = profile().unlockedFloorRecordByWorldMap->at(mapID);
    unlockedFloorSeq_->replaceWith(*floors);
    onFloorRecordChangeReg_ = BulkChangeExtension::register_(
        *floors, [this](int index, const Floor& floor) { unlockedFloorSeq_->insert(index, floor); },
        [this](int index, const Floor&) { unlockedFloorSeq_->removeAt(index); },
        [this](int index, const Floor& floor, const Floor& before) {
            if (floor->characterID != before->characterID) unlockedFloorSeq_->update(index, floor);
        });
}

void OverviewUIPanel::updateActivateButton() { activateButton_.setActive(!readyCharacters().empty()); }

void OverviewUIPanel::onActivateButtonClicked() {
    for (const Guid id : readyCharacters()) {
        const auto invoked = inventory().invokeCharacterSkill(id);
        if (invoked.hasException()) engine::Log::error(invoked.exception().message());
    }
}

std::vector<Guid> OverviewUIPanel::readyCharacters() const {
    std::vector<Guid> ready;
    const auto look = [&ready](const auto& characters, Guid id) {
        const auto* character = characters->tryGetValue(id);
        if (character && (*character)->skillState == SkillState::ready) ready.push_back(id);
    };
    const std::string& mapID = profile().mapID();
    look(inventory().bankManagerMap, profile().bankRecordMap->at(mapID)->characterID);
    look(inventory().elevatorManagerMap, profile().elevatorRecordMap->at(mapID)->characterID);
    for (const auto& floor : *unlockedFloorSeq_) look(inventory().dragonMap, floor->characterID);
    return ready;
}

}  // namespace Kelmar::inline Hoardkeep
