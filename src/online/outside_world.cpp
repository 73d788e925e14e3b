#include "online/outside_world.h"

#include "engine/operation.h"
#include "engine/time.h"
#include "engine/web.h"

namespace Kelmar {
namespace {

void callAt(double end, const std::function<void()>& answer) {
    engine::Arrivals::add([end, answer] { engine::Time::unscaled() < end ? callAt(end, answer) : answer(); });
}

}  // namespace

void OutsideWorld::answer(std::function<void()> answer) const {
    callAt(engine::Time::unscaled() + engine::Web::delay(), answer);
}

void OutsideWorld::failNext(int code, std::string call) {
    failure_ = code;
    failingCall_ = std::move(call);
}

int OutsideWorld::takeFailure(const std::string& call) {
    return failingCall_.empty() || failingCall_ == call ? std::exchange(failure_, 0) : 0;
}

}  // namespace Kelmar
