#include "game/boot/boot_report.h"

#include <fmt/format.h>

#include <chrono>

#include "engine/engine.h"
#include "engine/script.h"
#include "engine/time.h"
#include "game/features.h"
#include "rules/flow/dev_state_machine.h"

namespace Kelmar::inline Hoardkeep {

int reportBoot() {
    using Clock = std::chrono::steady_clock;
    constexpr auto last = HoardkeepState::Battle;
    const auto& flow = *DevStateMachine::instance();
    auto entered = Clock::now();
    HoardkeepState state = HoardkeepState::None;
    const auto arrived = [&] {
        const HoardkeepState now = flow.currentState();
        if (now != state) {
            const auto ms = std::chrono::duration<double, std::milli>(Clock::now() - entered).count();
            fmt::print("{:>7.1f} ms to {}\n", ms, toText(now));
            entered = Clock::now();
            state = now;
        }
        return now >= last;
    };
    const bool done = engine::Engine::runUntil(arrived);
    fmt::print("{}\n", done ? "The game has started." : "The game does not get beyond " + toText(state) + ".");
    engine::Engine::quit(done ? 0 : 1);
    return engine::Engine::run();
}

void addScriptVerbs() {
    const auto stateOf = [](std::string_view name) {
        const auto state = enumerationOf<HoardkeepState>().valueOf(name);
        if (!state) throw ArgumentError("there is no state " + std::string(name));
        return static_cast<HoardkeepState>(*state);
    };
    engine::Script::add("go", [stateOf](std::string_view name) -> engine::Script::Waiting {
        DevStateMachine::instance()->goToState(stateOf(name));
        return [] { return true; };
    });
    engine::Script::add("state", [stateOf](std::string_view name) -> engine::Script::Waiting {
        return [state = stateOf(name), end = engine::Time::unscaled() + 30] {
            const HoardkeepState now = DevStateMachine::instance()->currentState();
            if (now != state && engine::Time::unscaled() > end) throw Error("the game stays in " + toText(now));
            return now == state;
        };
    });
    // Shows a panel, once the game has come to the tower, and gives it half a second to open.
    engine::Script::add("open", [](std::string_view name) -> engine::Script::Waiting {
        for (const auto& panel : Features::instance()->allPanels())
            if (panel.name() == name)
                return [&panel, end = std::optional<double>()]() mutable {
                    if (end) return engine::Time::unscaled() >= *end;
                    if (DevStateMachine::instance()->currentState() < HoardkeepState::Battle) return false;
                    panel.model().showPanel();
                    end = engine::Time::unscaled() + 0.5;
                    return false;
                };
        throw ArgumentError("there is no panel " + std::string(name));
    });
}

}  // namespace Kelmar::inline Hoardkeep
