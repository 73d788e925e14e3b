#pragma once

#include "engine/link.h"
#include "rules/money/big_int_float.h"
#include "rules/tower/modifiers.h"

namespace Kelmar::inline Hoardkeep {

class EggController;

// An arena as its dragon and its eggs see it: a floor of the tower, or a bounty fight.
class ICombatController {
public:
    virtual ~ICombatController() = default;

    // For the dragon
    virtual engine::Link<EggController> getFrontEgg() const = 0;         // or none
    virtual bool canChangeProjectileDirection() const { return false; }  // turns them towards the egg
    virtual bool isPaused() const { return false; }                      // nobody is hurt
    virtual bool canUseSkill() const { return false; }                   // what follows is for skills only
    virtual void setModifier(const DragonModifier&) {}
    virtual void attackMultipleEgg(const BigIntFloat& /*damage*/, int /*eggCount*/) {}
    virtual void instantKillMultipleEgg(int /*eggCount*/) {}

    // What an egg tells, in this order
    virtual void onEggSpawned(EggController& egg) = 0;
    virtual void eggDieOnEnter(EggController& egg) = 0;
    virtual void onEggDie(EggController& egg) = 0;      // its death has played
    virtual void onEggFadeOut(EggController& egg) = 0;  // it is about to return to its pool
};

}  // namespace Kelmar::inline Hoardkeep
