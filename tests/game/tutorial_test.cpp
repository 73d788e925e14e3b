// Whatever a new player taps, the guide leads him to the end.

#include <gtest/gtest.h>

#include "core/random.h"
#include "engine/engine.h"
#include "engine/input.h"
#include "engine/rect.h"
#include "engine/script.h"
#include "engine/window.h"
#include "game/items/portrait_popup_ui_panel.h"
#include "game/tutorial/tutorial_controller.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/money/user_profile_controller.h"
#include "tests/game/whole_game.h"
#include "ui/ui_controller.h"

using namespace Kelmar;

namespace {

class Tutorial : public testing::TestWithParam<int> {
protected:
    Tutorial() {
        engine::Options options = WholeGame::options();
        // Assigning the whole map also drops the entry that turns the tutorial off in
        // WholeGame::options(). Without that the guide would not begin.
        options.settings = {{"service.mode", "Development"}, {"cheats", "none"}};
        options.seed = static_cast<std::uint64_t>(GetParam());
        engine::Engine::start(options);
        EXPECT_TRUE(engine::Engine::runUntil([] { return TutorialController::isActive(); }));
    }
    ~Tutorial() override { engine::Engine::reset(); }

    static void tap(Vector2 place) {
        using Kind = engine::Input::Event::Kind;
        // Each event gets a step of its own, as with a real finger. With the 0.4 seconds
        // afterwards, in which the game may react, a tap takes 0.55 seconds.
        for (const Kind kind : {Kind::Move, Kind::Down, Kind::Up}) {
            engine::Input::push({kind, place});
            engine::Engine::step(0.05f);
        }
        engine::Engine::runUntil([] { return false; }, 0.4f);
    }
    static void tap(const engine::SceneObject& widget) {
        // The middle between two opposite corners: (0, 0) and (100, 40) give (50, 20).
        const auto corners = widget.rect()->corners();
        tap((corners[0] + corners[2]) / 2);
    }
    // Closes what has popped up over the guide, then taps where he points. Where he is silent, the way out will do.
    static void obey() {
        const auto& popups = TorqStage::UI::UIController::instance()->popupUIStack;
        // The portrait popup is part of what the guide shows, so with it on top his hints still
        // count. Any other popup has to be closed first.
        const bool interrupted = !popups.empty() && popups.back() != PortraitPopupUIPanel::instance().get();
        const auto hints = engine::Script::find("TutorialUI/overlay/states");
        if (hints && !interrupted)
            for (const auto& hint : hints->children()) {
                // Hints for other moments are in the tree as well but inactive, and tapping their
                // targets would lead astray.
                if (!hint->active()) continue;
                for (const char* wanted : {"target", "endButton", "sky"})
                    if (const auto widget = hint->find(wanted)) return tap(*widget);
            }
        // The first button found in this order is taken, so confirming comes before going back. If
        // there is none, half a second passes and the next call looks again.
        for (const char* way : {"confirmButton[0]", "backBtn[0]", "closeButton[0]", "cancelButton[0]", "backButton[0]",
                                "skipBtn[0]", "cancel[0]"})
            if (const auto widget = engine::Script::find(way)) return tap(*widget);
        engine::Engine::runUntil([] { return false; }, 0.5f);
    }
};

}  // namespace

TEST_P(Tutorial, CannotGetStuck) {
    Random finger("finger");
    const Vector2 window = engine::Window::size();
    // Random taps take turns with one obedient step, and both numbers are drawn anew, so each seed
    // strays in its own way.
    for (auto rounds = finger.below(30); rounds > 0 && TutorialController::isActive(); --rounds) {
        for (auto taps = finger.below(20); taps > 0; --taps)
            tap({finger.between(0.0f, window.x), finger.between(0.0f, window.y)});
        obey();
    }
    // Remembered for the message on failure, which tells where the random part ended and where the
    // guide was stuck.
    const TutorialID astray = TutorialController::currentStateId();
    // The limit of 300 makes a guide who is stuck a failure instead of an endless loop.
    for (int taps = 0; taps < 300 && TutorialController::isActive(); ++taps) obey();
    EXPECT_FALSE(TutorialController::isActive())
        << toText(astray) << " to " << toText(TutorialController::currentStateId()) << " in "
        << toText(DevStateMachine::instance()->currentState());
    EXPECT_EQ(UserProfileController::instance()->tutorialProgress(), TutorialID::TotalTutorialNum);
}

// Range leaves out its end, so the seeds are 1 to 6.
INSTANTIATE_TEST_SUITE_P(Game, Tutorial, testing::Range(1, 7));
