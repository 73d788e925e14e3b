#pragma once

#include "game/shell/model_binders.h"
#include "game/tower/floor_blocked_ui.h"
#include "game/tower/tower_widgets.h"
#include "rules/money/currency.h"

namespace Kelmar::inline Hoardkeep {

// The view of a floor at work: what it has earned, its dragon with level and skill, and the chest.
class FloorNormalUI : public SpriteElement {
public:
    explicit FloorNormalUI(FloorController& floor);
    void initialize();
    void unregister() { dragonRegs_.unregister(); }
    void updateRecord(const FloorRecord& record, const FloorRecord& old);
    void showPouring(const BigInt& poured);  // so much of the pile is in the cage already

private:
    void showMoney();
    void showDragon(Guid id);
    void updateDragon(const Ref<const DragonItem>& dragon);
    void updateNotifier(const Ref<const DragonItem>& dragon);
    void onClickDragonSkill();
    void updateMoneyBox(const FloorRecord& record, const FloorRecord& old);
    void moneyBoxAnimEnded(const std::string& name);

    FloorController& floor_;
    Part<SpriteElement> decoration_{*this, "decoration"};
    Part<StateControl<CurrencyType>> softCurrencyType_{*this, "softCurrencyType"};
    Part<StateButtonElement<ActiveInactiveState>> dragonBtn_{*this, "DragonPlaceholder"};
    Part<UIElement> dragonSkillActiveFx_{*this, "fx_active_skill"};
    Part<LevelUpButtonElement> dragonUpgradeButton_{*this, "btn_lv_dragon"};
    Part<ButtonElement> floorDetailBtn_{*this, "btn_floorDetail"};
    Part<SkillButtonElement> dragonSkillBtn_{*this, "btn_skill_dragon"};
    Part<UISpineModelElement> moneyBox_{*this, "moneybox"};
    Part<AccessoryElement> moneyBoxAccessory_{moneyBox_, "accessory", AccessoriesType::MoneyBox};
    bool remainsMoney_ = false, loadingMoney_ = false;
    BigInt poured_;
    bool finishedLoading_ = false;  // the elevator has just left
    RegistrationGroup dragonRegs_;
};

// The view of a floor that can be bought: its earth, and a board with the two prices.
class FloorLockedUI : public SpriteElement {
public:
    explicit FloorLockedUI(FloorController& floor);
    void initialize();
    void setUnlockable(bool unlockable);  // the board is only there once the floor above is open
    void unregister() { currencyReg_ = {}; }

private:
    void buyWithHardCurrency();

    FloorController& floor_;
    Part<StateButtonElement<CurrencyType>> soft_{*this, "button_newshaft_soft"};
    Part<ButtonElement> hard_{*this, "button_newshaft_hard"};
    Ref<Registration> currencyReg_;
};

// What a floor shows, by the state of its record.
class FloorUIPanel final : public StateControl<FloorStatus> {
public:
    explicit FloorUIPanel(FloorController& floor) : floor_(floor) {}
    // From now on for the floor's present world and number.
    void initialize();
    void unregister();
    void updateRecord(const FloorRecord& record, const FloorRecord& old);
    void updateUnlockable();  // the floor above has opened
    void showPouring(const BigInt& poured) { normal_.showPouring(poured); }

private:
    FloorController& floor_;
    Part<FloorNormalUI> normal_{*this, "Normal", floor_};
    Part<FloorLockedUI> locked_{*this, "Locked", floor_};
    Part<FloorBlockedUI> blocked_{*this, "Blocked", floor_};
};

}  // namespace Kelmar::inline Hoardkeep
