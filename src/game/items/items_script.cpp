#include "engine/script.h"
#include "game/items/select_dragon_popup_ui_panel.h"
#include "rules/items/inventory_controller.h"
#include "rules/items/reward.h"

// What scripts can do with what the player owns: "reward Chest(RareChest,2)" hands out any reward; "choose 3" asks for up
// to three dragons, as a mission does.
namespace Kelmar::inline Hoardkeep {

void addItemVerbs() {
    engine::Script::add("reward", [](std::string_view text) -> engine::Script::Waiting {
        const auto given = RewardDispatcher::dispatch(RewardDispatcher::decodeReward(std::string(text)));
        if (given.hasException()) given.exception().rethrow();
        return [] { return true; };
    });
    engine::Script::add("choose", [](std::string_view count) -> engine::Script::Waiting {
        const auto all = InventoryController::instance()->dragonMap->values();
        auto& popup = *SelectDragonPopupUIPanel::instance();
        popup.inquire(std::stoi(std::string(count)), {}, {all->begin(), all->end()}, true, false)
            ->onSuccess([&popup](const SelectDragonPopupUIPanel::Dragons&) { popup.cleanUpAndHide(); });
        return [] { return true; };
    });
}

}  // namespace Kelmar::inline Hoardkeep
