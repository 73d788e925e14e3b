#include "tests/pace/bounty_fights.h"

#include <fmt/format.h>

#include "core/extensions/enum_extension.h"
#include "engine/engine.h"
#include "engine/time.h"
#include "game/campaigns/bounty_combat_controller.h"
#include "game/campaigns/bounty_combat_states.h"
#include "rules/items/dragon_list.h"
#include "rules/items/inventory_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Team = std::vector<Ref<const DragonItem>>;

const engine::Link<BountyCombatController>& arena() { return BountyCombatController::instance(); }

// Seconds until the enemy falls; none for a fight that is lost.
std::optional<double> fight(Difficulty difficulty, const Team& team) {
    auto& bounties = *BountyMissionController::instance();
    bounties.rollBountyMissionList();
    const double time = bounties.bountyMissionRecordMap->at(difficulty)->missionInfo().fightDuration;
    const auto& flow = DevStateMachine::instance();
    flow->goToState(HoardkeepState::BountyCombatInitialization,
                    make<BountyCombatInitializationStateParam>(team, difficulty));
    engine::Engine::runUntil([] { return arena() && arena()->object().getInChildren<BountyEggController>(); });
    const double start = engine::Time::now();
    engine::Engine::runUntil([] { return arena()->wonTheGame() || arena()->gameOver(); }, static_cast<float>(time) + 1);
    const double taken = engine::Time::now() - start;
    const bool won = arena()->wonTheGame();
    flow->goToState(HoardkeepState::UI_BountyMission);
    return won ? std::optional(taken) : std::nullopt;
}

BountyFights play(int rounds, Difficulty difficulty, const Team& team) {
    BountyFights fights;
    for (int i = 0; i < rounds; ++i)
        if (const auto taken = fight(difficulty, team)) ++fights.won, fights.seconds += *taken;
    if (fights.won) fights.seconds /= fights.won;
    return fights;
}

}  // namespace

bool playBountyFights(int rounds) {
    constexpr const char* dragon = "blossine";  // neither a common nor a rare one
    constexpr std::size_t most = 6;
    constexpr int enough[] = {1, 3, 3, 6};  // dragons, by difficulty; with one fewer it depends on the enemy
    Team all;
    while (all.size() < most) {
        const auto added = InventoryController::instance()->addCharacterItem(dragon, CharacterType::Dragon);
        all.push_back(as<const DragonItem>(added.value()));
    }
    bool good = true;
    fmt::print("Won of {}, after seconds\n", rounds);
    for (const Difficulty difficulty : EnumExtension::getValuesAs<Difficulty>()) {
        const auto missions = BountyMissionInfoManager::instance()->get(difficulty)->list;
        const int allowed = missions.front().maxAgent;
        fmt::print("{:<8}", toText(difficulty));
        for (int size = 1; size <= allowed; ++size) {
            const auto [won, seconds] = play(rounds, difficulty, Team(all.begin(), all.begin() + size));
            fmt::print("{:>4} ({:4.1f})", won, seconds);
            const int missing = enough[static_cast<int>(difficulty)] - size;
            good &= missing > 0 || won == rounds;
            good &= missing < 2 || won == 0;
        }
        fmt::print("\n");
    }
    return good;
}

BountyFights playBountyFights(int rounds, Difficulty difficulty) {
    Team team;
    for (const auto& [id, dragon] : *InventoryController::instance()->dragonMap) team.push_back(dragon);
    team = TowerHelper::sortBy(team, Sorting::DPSDOWN);
    const int allowed = BountyMissionInfoManager::instance()->get(difficulty)->list.front().maxAgent;
    team.resize(std::min(team.size(), static_cast<std::size_t>(allowed)));
    return play(rounds, difficulty, team);
}

}  // namespace Kelmar::inline Hoardkeep
