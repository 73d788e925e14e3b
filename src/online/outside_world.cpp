/*
 * Puts answers off through `Web` and holds one planned failure at most, which `failNext` replaces
 * and `takeFailure` hands out once.
 */
#include "online/outside_world.h"

#include "engine/web.h"

namespace Kelmar {

void OutsideWorld::answer(std::function<void()> answer) const {
    engine::Web::later(engine::Web::delay(), std::move(answer));
}

void OutsideWorld::failNext(int code, std::string call) {
    failure_ = code;
    failingCall_ = std::move(call);
}

int OutsideWorld::takeFailure(const std::string& call) {
    // A call of another name gets 0 and leaves the failure waiting.
    return failingCall_.empty() || failingCall_ == call ? std::exchange(failure_, 0) : 0;
}

}  // namespace Kelmar
