#pragma once

#include "core/shared_bytes.h"
#include "online/torq_play_fab.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// One file in the cloud, of one account. Both ways go by an address that the backend gives out for the occasion.
class CloudFile {
public:
    CloudFile(const PlayFabClient& client, std::string fileKey)
        : client_(std::make_shared<PlayFabClient>(client)), fileKey_(std::move(fileKey)) {}

    // Empty when there is none. The word "lost" when there should be one: whoever reads it finds it damaged.
    Ref<Future<std::string>> download() const;
    // The file is replaced as a whole or not at all. Whatever else was about to replace it gives way.
    Ref<Future<bool>> upload(const SharedBytes& content) const;

private:
    Ref<Future<std::string>> startUpload(int attempts = 5) const;
    Ref<Future<bool>> abortUpload() const;

    Ref<PlayFabClient> client_;
    std::string fileKey_;
};

}  // namespace Kelmar::inline Hoardkeep
