#include "host/sprite_atlas_holder.h"

#include "core/process_wide.h"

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

void SpriteAtlasHolder::onCreated() { holders->push_back(this); }
void SpriteAtlasHolder::onDestroyed() { std::erase(*holders, this); }

}  // namespace TorqStage
