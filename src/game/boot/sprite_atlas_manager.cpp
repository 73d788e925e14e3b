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
    auto& load = loads_[atlasPath];
    if (load && !load->isFailure()) return load;
    load = TorqStage::AssetManager::instance()->loadAssetAsync<engine::SpriteAtlas>(atlasPath)->map(
        [this](const Atlas& atlas) {
            if (!atlas) return false;
            atlasList_.push_back(atlas);
            engine::SpriteAtlas::bind(atlas);  // for the templates that wait for its pictures
            return true;
        });
    return load;
}

Ref<engine::Sprite> SpriteAtlasManager::getSprite(const std::string& spriteName) const {
    for (const Atlas& atlas : atlasList_)
        if (auto sprite = atlas->sprite(spriteName)) return sprite;
    return {};
}

}  // namespace Kelmar::inline Hoardkeep
