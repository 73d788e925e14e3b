// Whatever has happened to the numbers of a save, the game starts and goes on.

#include "tests/rules/save/golden_save.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "core/base64.h"
#include "engine/engine.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "rules/flow/dev_state_machine.h"
#include "tests/game/whole_game.h"

using namespace Kelmar;

TEST(DamagedSave, StartsThoughNoNumberIsRight) {
    const std::string folder = testing::TempDir() + "damaged-" + std::to_string(getpid());
    engine::Options options = WholeGame::options();
    options.data = folder;
    options.clock = DateTime::of(2024, 5, 1, 13);
    for (const Damage& how : damages) {
        SCOPED_TRACE(how.name);
        engine::Engine::start(options);
        boost::json::value save = parseJson(goldenSave());
        damage(save, how, [](const std::string&, const boost::json::value&) { return true; });
        engine::Files::writeSynced(folder + "/data", toBase64(serialize(save)));
        // Where nothing can be read, the player is asked before a new game begins.
        const auto playing = [] {
            return DevStateMachine::instance()->currentState() >= HoardkeepState::Battle ||
                   ConfirmationPopupUIPanel::instance()->enabled();
        };
        EXPECT_TRUE(engine::Engine::runUntil(playing));
        engine::Engine::runUntil([] { return false; }, 60);
        engine::Engine::reset();
        std::filesystem::remove_all(folder);
    }
}
