#include "game/tower/elevator_ui_panel.h"

#include "rules/money/big_int_float.h"

namespace Kelmar::inline Hoardkeep {

void ElevatorUIPanel::showMoney(const BigInt& money, const BigInt& maxLoad) {
    using enum LiftFill;
    write("money", BigIntHelper::toDisplayString(money));
    const LiftFill fill = money <= 0 ? Fill_0 : money >= maxLoad ? Fill_3 : money < maxLoad / 2 ? Fill_1 : Fill_2;
    if (fill != elevatorFillSprite_.currentState()) elevatorFillSprite_.setCurrentState(fill);
}

}  // namespace Kelmar::inline Hoardkeep
