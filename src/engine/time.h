#pragma once

#include <cstdint>

#include "engine/link.h"

namespace engine {

// The frame clock, in seconds since the start. It stands still within a frame.
class Time {
public:
    static double now();  // runs at `scale`
    static double unscaled();
    static float delta();  // the length of this frame, scaled; 0.02 inside a fixed step
    static float unscaledDelta();
    static std::int64_t frame();
    static float scale();
    static void setScale(float scale);

    static constexpr float fixedStep = 0.02f;

private:
    friend class Engine;
    friend class Loop;
    static void reset();
    static void beginFrame(float length);
    // How many fixed steps are due; each is taken with `inFixedStep` switched on.
    static int dueFixedSteps();
    static void setInFixedStep(bool inside);
};

}  // namespace engine
