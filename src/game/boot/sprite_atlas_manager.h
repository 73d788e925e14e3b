#pragma once

#include "engine/sprite.h"
#include "futures/future_with_progress.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The game's sprites, by name. Atlases stay loaded; of two sprites with one name that of the earlier atlas counts.
class SpriteAtlasManager final : public Object {
public:
    using Atlas = Ref<engine::SpriteAtlas>;

    static const Ref<SpriteAtlasManager>& instance();
    // Succeeds once all of them are there. One that doesn't exist is left out.
    Ref<FutureWithProgress<bool>> loadAtlas(const std::vector<std::string>& atlasPaths);
    Ref<engine::Sprite> getSprite(const std::string& spriteName) const;  // or none

private:
    Ref<FutureWithProgress<bool>> loadOne(const std::string& atlasPath);

    std::vector<Atlas> atlasList_;
    std::map<std::string, Ref<FutureWithProgress<bool>>> loads_;
};

}  // namespace Kelmar::inline Hoardkeep
