#pragma once

#include <set>

#include "core/process_wide.h"
#include "engine/sprite.h"
#include "futures/future_with_progress.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The game's sprites, by name. Atlases stay loaded; of two sprites with one name that of the earlier atlas counts.
class SpriteAtlasManager final : public Object {
public:
    using Atlas = Ref<engine::SpriteAtlas>;
    using AtlasFuture = Ref<FutureWithProgress<Atlas>>;

    static const Ref<SpriteAtlasManager>& instance() { return singleton<SpriteAtlasManager>(); }
    // From `initialize` to `release` it answers the engine, which asks for the atlases that templates name.
    void initialize();
    void release();

    // Succeeds once all of them are there. One that doesn't exist is left out.
    Ref<FutureWithProgress<bool>> loadAtlas(const std::vector<std::string>& atlasPaths);
    Ref<engine::Sprite> getSprite(const std::string& spriteName) const;  // or none
    // Loads nothing itself: the atlas comes when somebody has loaded it.
    AtlasFuture getSpriteAtlas(const std::string& atlasName);

    // For atlases that come and go without the manager.
    void onAtlasLoadedExternal(const Atlas& atlas);
    void removeAtlas(const Atlas& atlas);

private:
    struct LoadSpriteAtlasTask {
        PromiseWithProgress<Atlas> promise{};
        Ref<FutureWithProgress<bool>> loading;  // none until somebody loads it
    };
    LoadSpriteAtlasTask& taskOf(const std::string& atlasName);
    Ref<FutureWithProgress<bool>> loadOne(const std::string& atlasPath);
    Atlas find(const std::string& atlasName) const;
    bool isLoaded(const Atlas& atlas) const;
    void add(const Atlas& atlas);

    std::vector<Atlas> atlasList_;
    std::map<std::string, LoadSpriteAtlasTask> loadAtlasTasks_;
    std::set<std::string> registered_;  // whose pictures the engine has
    Ref<Registration> requests_, registrations_;
};

}  // namespace Kelmar::inline Hoardkeep
