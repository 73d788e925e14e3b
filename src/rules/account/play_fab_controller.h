#pragma once

#include "core/process_wide.h"
#include "futures/future.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The player's account at the backend, and the save that lies there. There is no backend yet: nobody is ever logged in.
class PlayFabController final : public Object {
public:
    static const Ref<PlayFabController>& instance() { return singleton<PlayFabController>(); }

    Ref<Future<bool>> initLogin() { return Future<>::failure<bool>("Client Not Log In"); }
    Ref<Future<bool>> uploadData(const std::string& /*encodedJson*/) {
        return Future<>::failure<bool>("Client Not Log In");
    }
};

}  // namespace Kelmar::inline Hoardkeep
