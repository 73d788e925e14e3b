// Cheats are for whoever makes the game. Players never meet them.

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/gui.h"
#include "rules/money/user_profile_controller.h"
#include "tests/game/whole_game.h"

using namespace Kelmar;

// Starts the whole game once per case. The panel "D" must be there exactly when the case names a
// button, and pressing that button must leave the player with soft currency.
TEST(Cheats, AreThereInDevelopmentOnly) {
    const struct {
        std::map<std::string, std::string> settings;
        const char* button;  // none: there is no panel
    } cases[] = {{{}, ""},
                 {{{"cheats", "all"}}, ""},
                 {{{"service.mode", "Development"}}, "+Soft Currency"},
                 {{{"service.mode", "Development"}, {"cheats", "few"}}, "Cash"},
                 {{{"service.mode", "Development"}, {"cheats", "none"}}, ""}};
    for (const auto& [settings, button] : cases) {
        engine::Options options = WholeGame::options();
        options.settings.insert(settings.begin(), settings.end());
        ASSERT_TRUE(WholeGame::start(options));
        EXPECT_EQ(engine::Gui::shown("D"), *button != 0);
        if (*button) {
            for (const char* press : {"D", button}) {
                engine::Gui::press(press);
                // One step after each press, so that what "D" opens is there before the second
                // button is looked for.
                engine::Engine::step();
            }
            EXPECT_GT(UserProfileController::instance()->currencyMap->at(CurrencyType::Soft0), 0) << button;
        }
        // Ends this game before the next case starts another with different settings.
        engine::Engine::reset();
    }
}
