#include "game/shell/sprite_atlas_manager.h"

#include <algorithm>

#include "engine/log.h"
#include "host/assets/asset_manager.h"

namespace Kelmar::inline Hoardkeep {

using engine::Log;
using engine::SpriteAtlas;

void SpriteAtlasManager::initialize() {
    requests_ = SpriteAtlas::requested().register_([this](const std::string& tag, const SpriteAtlas::Answer& answer) {
        Log::info("Request atlas: " + tag);
        getSpriteAtlas(tag)->onSuccess([tag, answer](const Atlas& atlas) {
            atlas ? answer(atlas) : Log::warning("Sprite atlas not found in sprite atlas manager: " + tag);
        });
    });
    registrations_ = SpriteAtlas::registered().register_([this](const Atlas& atlas) {
        if (!registered_.insert(atlas->name()).second)
            Log::warning("Atlas has already been registered: " + atlas->name());
        Log::info("Atlas Registered: " + atlas->name());
    });
}

void SpriteAtlasManager::release() { requests_ = registrations_ = {}; }

Ref<FutureWithProgress<bool>> SpriteAtlasManager::loadAtlas(const std::vector<std::string>& atlasPaths) {
    std::vector<Ref<FutureWithProgress<bool>>> all;
    for (const std::string& path : atlasPaths) all.push_back(loadOne(path));
    return FutureWithProgress<>::sequence(all)->map([](const std::vector<bool>&) { return true; });
}

Ref<FutureWithProgress<bool>> SpriteAtlasManager::loadOne(const std::string& atlasPath) {
    const std::string name = atlasPath.substr(atlasPath.rfind('/') + 1);
    if (find(name)) return FutureWithProgress<>::success(true);
    LoadSpriteAtlasTask& task = taskOf(name);
    if (task.loading) return task.loading;
    task.loading = task.promise.futureWithProgress()->map([this](const Atlas& atlas) {
        if (atlas && !isLoaded(atlas)) add(atlas);
        return true;
    });
    task.promise.completeWith(TorqStage::AssetManager::instance()->loadAssetAsync<SpriteAtlas>(atlasPath));
    return task.loading;
}

Ref<engine::Sprite> SpriteAtlasManager::getSprite(const std::string& spriteName) const {
    for (const Atlas& atlas : atlasList_)
        if (auto sprite = atlas->sprite(spriteName)) return sprite;
    const auto basic = engine::Resources::load<SpriteAtlas>("Atlas/basic");  // the engine's own
    return basic ? basic->sprite(spriteName) : Ref<engine::Sprite>();
}

SpriteAtlasManager::AtlasFuture SpriteAtlasManager::getSpriteAtlas(const std::string& atlasName) {
    if (const Atlas atlas = find(atlasName)) return FutureWithProgress<>::success(atlas);
    return taskOf(atlasName).promise.futureWithProgress();
}

void SpriteAtlasManager::onAtlasLoadedExternal(const Atlas& atlas) {
    Log::info("Atlas loaded from external: " + atlas->name());
    if (isLoaded(atlas)) return Log::warning("Atlas has already been loaded: " + atlas->name());
    add(atlas);
    taskOf(atlas->name()).promise.resolve(atlas);
}

void SpriteAtlasManager::removeAtlas(const Atlas& atlas) {
    if (!isLoaded(atlas)) return Log::warning("Atlas has not been loaded: " + atlas->name());
    std::erase(atlasList_, atlas);
    if (const auto task = loadAtlasTasks_.extract(atlas->name()); task && !task.mapped().promise.isCompleted())
        task.mapped().promise.reject("Load atlas task cancelled: " + atlas->name());
    Log::info("Atlas removed: " + atlas->name());
}

// A load that failed is forgotten, so that the next one tries again.
SpriteAtlasManager::LoadSpriteAtlasTask& SpriteAtlasManager::taskOf(const std::string& atlasName) {
    LoadSpriteAtlasTask& task = loadAtlasTasks_[atlasName];
    if (task.promise.isRejected()) task = {};
    return task;
}

SpriteAtlasManager::Atlas SpriteAtlasManager::find(const std::string& atlasName) const {
    for (const Atlas& atlas : atlasList_)
        if (atlas->name() == atlasName) return atlas;
    return {};
}

bool SpriteAtlasManager::isLoaded(const Atlas& atlas) const {
    return std::find(atlasList_.begin(), atlasList_.end(), atlas) != atlasList_.end();
}

void SpriteAtlasManager::add(const Atlas& atlas) {
    atlasList_.push_back(atlas);
    SpriteAtlas::bind(atlas);  // also for texts with pictures, which no template names
}

}  // namespace Kelmar::inline Hoardkeep
