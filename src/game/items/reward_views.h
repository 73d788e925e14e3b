#pragma once

#include "game/items/character_views.h"

// Rewards as all screens show them, alone or in lists.
namespace Kelmar::inline Hoardkeep {

// Tells what instant cash is worth now, in the soft currency that is on display, and again with each change.
class InstantCashWorth {
public:
    using Show = Procedure<CurrencyType, std::string>;  // the currency, and the amount as labels show it
    void follow(int duration, const Show& show);        // in seconds

private:
    Ref<Registration> onCurrencyTypeChange_, onIdleCashChange_;
};

// The picture of a reward and how much of it there is: `reward`, or `reward_picture` without a card. Instant cash also
// shows what it is worth now, in one soft currency after the other.
class RewardItemInnerElement : public StateControl<RewardType> {
public:
    explicit RewardItemInnerElement(const Ref<const IReward>& reward);

private:
    Part<SpriteElement> icon_{*this, "icon"};
    Part<StateControl<CurrencyType>> currencyType_{*this, "currencyType", CurrencyType::Soft0};
    Part<SubUIElement<DragonSoulItemElement>> dragonSoul_{*this, "DragonSoul"};
    Property<std::string> content_{*this, "content"}, amount_{*this, "amount"};
    InstantCashWorth worth_;
};

// Holds one reward: `reward_slot`.
class RewardItemElement : public SubUIElement<RewardItemInnerElement> {
public:
    RewardItemElement() = default;
    explicit RewardItemElement(const Ref<const IReward>& reward) : SubUIElement(make<RewardItemInnerElement>(reward)) {}
};

// A place for a reward, which may be empty: `reward_of_row`.
class RewardStateItemElement : public StateControl<ActiveInactiveState> {
public:
    RewardStateItemElement() : StateControl(ActiveInactiveState::inactive) {}
    explicit RewardStateItemElement(const Ref<const IReward>& reward) : StateControl(ActiveInactiveState::active) {
        item.setContent(make<RewardItemElement>(reward));
    }

    Part<SubUIElement<RewardItemElement>> item{*this, ""};
};

}  // namespace Kelmar::inline Hoardkeep
