#pragma once

#include "core/callback.h"
#include "engine/components.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Cheats for whoever makes the game: "D" in the lower right corner opens and closes a grid of buttons over the screen.
// The game as players get it shows neither.
class DebugButtonController : public engine::Component {
protected:
    struct DebugButton {
        std::string functionName;
        Procedure<> action;
    };
    // The one of the panels that the setting `cheats` names is shown.
    virtual const char* panelName() const { return "all"; }
    virtual std::vector<DebugButton> buttons();

private:
    void onStarted() override { topMidButtons_ = buttons(); }
    void onGui() override;

    std::vector<DebugButton> topMidButtons_;
    bool debugMode_ = false;  // the grid is open

    BOOST_DESCRIBE_CLASS(DebugButtonController, (engine::Component), (), (), ())
};

// A few of them for demonstrations, which can also hide the bars, and themselves.
class DevsDebugButtonController final : public DebugButtonController {
    const char* panelName() const override { return "few"; }
    std::vector<DebugButton> buttons() override;

    BOOST_DESCRIBE_CLASS(DevsDebugButtonController, (DebugButtonController), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
