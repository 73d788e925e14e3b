#include "game/boot/sprite_atlas_manager.h"

#include "core/process_wide.h"
#include "host/assets/asset_manager.h"

namespace Kelmar::inline Hoardkeep {

const Ref<SpriteAtlasManager>& SpriteAtlasManager::instance() { return singleton<SpriteAtlasManager>(); }

Ref<FutureWithProgress<bool>> SpriteAtlasManager::loadAtlas(const std::vector<std::string>& atlasPaths) {
    std::vector<Ref<FutureWithProgress<bool>>> all;
    for (const std::string& path : atlasPaths) all.push_back(loadOne(path));
    return FutureWithProgress<>::sequence(all)->map([](const std::vector<bool>&) { return true; });
}

Ref<FutureWithProgress<bool>> SpriteAtlasManager::loadOne(const std::string& atlasPath) {
    Load& load = loads_[atlasPath.substr(atlasPath.rfind('/') + 1)];
    if (!std::exchange(load.started, true)) {
        const auto atlas = TorqStage::AssetManager::instance()->loadAssetAsync<engine::SpriteAtlas>(atlasPath);
        atlas->onSuccess([this](const Atlas& loaded) {
            if (!loaded) return;
            atlasList_.push_back(loaded);
            engine::SpriteAtlas::bind(loaded);  // for the templates that wait for its pictures
        });
        load.atlas.completeWith(atlas);
    }
    return load.atlas.futureWithProgress()->map([](const Atlas&) { return true; });
}

Ref<engine::Sprite> SpriteAtlasManager::getSprite(const std::string& spriteName) const {
    for (const Atlas& atlas : atlasList_)
        if (auto sprite = atlas->sprite(spriteName)) return sprite;
    return {};
}

}  // namespace Kelmar::Hoardkeep
