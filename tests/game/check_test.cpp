/*
 * Checks that checkPanels() logs where a panel's template and its model do not fit together. The
 * same small model is registered for a template that exists and for one that does not, and the log
 * is then searched for lines that must be there and lines that must not.
 */
#include "game/check.h"

#include "game/features.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

// Meets a template that wants more of it.
class HalfPanel final : public TorqStage::UI::UIPanel<HalfPanel> {
    TorqStage::UI::Property<std::string> state{*this, "state"};
};

}  // namespace

TEST_F(RunningEngine, WhatTemplatesAndModelsDoNotShareIsNamed) {
    Features::instance()->panel<HalfPanel>("LocalUI/LoadingUI");
    Features::instance()->panel<HalfPanel>("LocalUI/Nowhere");
    checkPanels();
    const std::pair<const char*, bool> cases[] = {
        {"There is no template LocalUI/Nowhere", true},
        {"The model has no part for UIRoot/LoadingUI/loadingBar", true},
        {"The model never writes \"version\" for UIRoot/LoadingUI/version", true},
        {"The model never writes \"progress\"", false},  // its part is missing as a whole
        {"The model never writes \"state\"", false},
    };
    // The texts are searched as parts of the log, so the two unwanted ones, which name no place,
    // rule out such a line for any template.
    for (const auto& [text, there] : cases) EXPECT_EQ(engine::Log::contains(text), there) << text;
}
