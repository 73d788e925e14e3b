#include "engine/time.h"

#include <algorithm>
#include <atomic>

namespace engine {
namespace {

struct State {
    double now = 0, unscaled = 0, fixed = 0;
    float delta = 0, unscaledDelta = 0, scale = 1;
    std::int64_t frame = 0;
    bool inFixedStep = false;
};
State state;

}  // namespace

// Other threads read it for their log lines.
double Time::now() { return std::atomic_ref(state.now).load(std::memory_order_relaxed); }
double Time::unscaled() { return state.unscaled; }
float Time::delta() { return state.inFixedStep ? fixedStep : state.delta; }
float Time::unscaledDelta() { return state.unscaledDelta; }
std::int64_t Time::frame() { return state.frame; }
float Time::scale() { return state.scale; }
void Time::setScale(float scale) { state.scale = scale; }

void Time::reset() { state = {}; }

void Time::beginFrame(float length) {
    state.unscaledDelta = length;
    state.delta = length * std::max(state.scale, 0.0f);
    state.unscaled += length;
    std::atomic_ref(state.now).store(state.now + state.delta, std::memory_order_relaxed);
    ++state.frame;
}

int Time::dueFixedSteps() {
    // Counted from the clock itself, so that no error adds up.
    const int due = static_cast<int>((state.now - state.fixed) / 0.02 + 1e-6);
    state.fixed += due * 0.02;
    return due;
}

void Time::setInFixedStep(bool inside) { state.inFixedStep = inside; }

}  // namespace engine
