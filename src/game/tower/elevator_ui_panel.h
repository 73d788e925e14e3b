#pragma once

#include "game/tower/tower_widgets.h"
#include "rules/money/currency.h"

namespace Kelmar::inline Hoardkeep {

enum class LiftFill { Fill_0, Fill_1, Fill_2, Fill_3 };
BOOST_DESCRIBE_ENUM(LiftFill, Fill_0, Fill_1, Fill_2, Fill_3)

// What the cage shows: its money as a number and as a heap, how far it has loaded, and what it wears. Its state is the
// world's currency.
class ElevatorUIPanel final : public StateControl<CurrencyType> {
public:
    void showMoney(const BigInt& money, const BigInt& maxLoad);
    void showLoading(float part) { loadMoneyBar_.setEnabled(true), loadMoneyBar_.setBarFill(part); }
    void hideLoading() { loadMoneyBar_.setEnabled(false); }

private:
    Part<StateControl<LiftFill>> elevatorFillSprite_{*this, "fill", LiftFill::Fill_0};
    Part<LoadMoneyBarElement> loadMoneyBar_{*this, "loadMoneyBar"};
    Part<AccessoryElement> accessory_{*this, "accessory", AccessoriesType::Elevator};
};

}  // namespace Kelmar::inline Hoardkeep
