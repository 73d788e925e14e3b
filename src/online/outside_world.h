#pragma once

#include <functional>

#include "core/date_time.h"
#include "core/process_wide.h"

namespace Kelmar {

using namespace TorqEngine;

// The world outside this device, as far as stand-ins play it for the real services: what goes wrong there. Tests and
// scripts change it; whether there is a network, and how slow it is, is `engine::Web`'s.
class OutsideWorld final : public Object {
public:
    static const Ref<OutsideWorld>& instance() { return singleton<OutsideWorld>(); }

    // Calls back in a later frame, once the world has taken its time.
    void answer(std::function<void()> answer) const;
    // The next call fails with this code; only one of that name, if there is one.
    void failNext(int code, std::string call = {});
    // The code with which a call has to fail, or 0. Each failure happens once.
    int takeFailure(const std::string& call);

    TimeSpan clockAhead;  // its clock beyond the device's

private:
    int failure_ = 0;
    std::string failingCall_;
};

}  // namespace Kelmar
