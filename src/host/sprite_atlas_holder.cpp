#include "host/sprite_atlas_holder.h"

#include "core/process_wide.h"
#include "engine/scene.h"
#include "host/assets/local_asset_bundle_loader.h"
#include "host/loading.h"

namespace TorqStage {
namespace {

ProcessWide<std::vector<SpriteAtlasHolder*>> holders;

}  // namespace

Ref<engine::Sprite> SpriteAtlasHolder::tryGetSprite(std::string_view spriteName) {
    for (const SpriteAtlasHolder* holder : *holders) {
        if (holder->destroyed()) continue;  // it leaves at the end of the frame
        for (const auto& sprite : holder->sprites)
            if (sprite && sprite->name == spriteName) return sprite;
    }
    return {};
}

Ref<FutureWithProgress<bool>> SpriteAtlasHolder::loadAtlasHolder(const std::string& name) {
    const auto bring = [](const Ref<SpriteAtlasHolder>& source) {
        if (!source) return false;
        const auto holder = engine::Scene::instantiate(engine::Link<SpriteAtlasHolder>(source));
        engine::Scene::keep(&holder->object());
        return true;
    };
    return LocalAssetBundleLoader::instance()->loadSpriteAtlasHolder(name)->flatmap(attempt(bring));
}

void SpriteAtlasHolder::onCreated() { holders->push_back(this); }
void SpriteAtlasHolder::onDestroyed() { std::erase(*holders, this); }

}  // namespace TorqStage
