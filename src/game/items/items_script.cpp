#include "engine/script.h"
#include "rules/items/reward.h"

// What scripts can do with what the player owns: "reward Chest(RareChest,2)" hands out any reward.
namespace Kelmar::inline Hoardkeep {

void addItemVerbs() {
    engine::Script::add("reward", [](std::string_view text) -> engine::Script::Waiting {
        const auto given = RewardDispatcher::dispatch(RewardDispatcher::decodeReward(std::string(text)));
        if (given.hasException()) given.exception().rethrow();
        return [] { return true; };
    });
}

}  // namespace Kelmar::inline Hoardkeep
