#pragma once

#include "engine/bundle_manifest.h"

namespace engine {

class WebRequest;

// Downloaded bundles, kept in the player's folder by name and hash, so that each version is fetched once.
class BundleCache {
public:
    // The versions of a bundle that are here.
    static std::vector<Hash128> versions(const std::string& name);
    static void keepOnly(const std::string& name, const Hash128& hash);
    // The bundle is named after the last part of its address. Without a hash it is fetched every time and not kept.
    // Ends with an error when it cannot be fetched, and with none when what came is no bundle. A version that isn't
    // here is fetched with `request`, for whoever wants to see how far that has come.
    static Ref<Load<Bundle>> fetch(const std::string& url, const Hash128& hash, Ref<WebRequest> request = {});
};

}  // namespace engine
