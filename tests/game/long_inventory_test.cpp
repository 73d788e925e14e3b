// The list of many dragons, which makes more rows as the player scrolls.

#include "engine/widgets.h"
#include "game/flow/inventory_state_param.h"
#include "game/items/inventory_ui_panel.h"
#include "tests/game/tower_fixture.h"

using namespace Kelmar;

// Scrolls to the end, sorts the list there and scrolls again. Each time there must be exactly one
// row for each dragon, neither missing nor doubled.
TEST_F(Tower, EverybodyComesAlsoAfterTheListWasSortedAtItsEnd) {
    constexpr std::size_t owned = 30;
    for (std::size_t i = 0; i < owned; ++i)
        InventoryController::instance()->addCharacterItem("humbly", CharacterType::Dragon);
    DevStateMachine::instance()->goToState(State::UI_Inventory, make<InventoryStateParam>(CharacterType::Dragon, 1));
    ASSERT_TRUE(engine::Engine::runUntil([] { return current() == State::UI_Inventory; }));
    play(0.5f);
    const auto list = engine::Scene::find("scrollRect")->get<engine::ScrollView>();
    const auto rowsAtTheEnd = [&] {
        // Sixty turns of the wheel with a little time after each, because new rows are only made
        // while the game runs.
        for (int drag = 0; drag < 60; ++drag) {
            list->onWheel({0, -3});
            play(0.1f);
        }
        return list->content()->object().children().size();
    };
    EXPECT_EQ(rowsAtTheEnd(), owned);
    // Calls the callback of the sort button while the list still stands at its end.
    InventoryUIPanel::instance()->read<OnElementCallback>("idSort." + std::string(BinderProperty::leftClickCBProperty))(
        {}, {});
    play(0.5f);
    EXPECT_EQ(rowsAtTheEnd(), owned);
}
