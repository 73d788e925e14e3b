#pragma once

#include "online/backend.h"
#include "online/backend_folder.h"

namespace Kelmar {

// The game's own programs at the backend, by the names under which it calls them. Each answers with an envelope:
// `errorCode`, below 1 for success, `errorMessage` and `result`.
class CloudScripts {
public:
    // Throws when there is no script of that name.
    static PlayFabScriptResult execute(BackendFolder& folder, BackendAccount& caller, const PlayFabScriptCall& call,
                                       DateTime now);
};

}  // namespace Kelmar
