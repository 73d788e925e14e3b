#pragma once

#include "host/assets/asset_manager.h"
#include "host/pools/component_pool.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Sees to it that the pool of a template has made `count` copies. A template that is there already is not loaded again.
template <class T>
Ref<FutureWithProgress<bool>> loadPool(const std::string& name, const std::string& path, int count) {
    const auto& pools = TorqStage::CharacterControllerAssetsPool<std::string, T>::instance();
    if (pools->isAssetLoaded(name)) {
        pools->preload(name, count);
        return FutureWithProgress<>::success(true);
    }
    return TorqStage::AssetManager::instance()->requireAssetAsync<engine::SceneObject>(path)->flatmap(
        TorqStage::attempt([=](const Ref<engine::SceneObject>& found) {
            pools->initialize(name, found, count);
            return true;
        }));
}

// The same for an effect, which the game can do without.
template <class T>
Ref<FutureWithProgress<bool>> loadEffect(const std::string& name, const std::string& path, int count) {
    return FutureWithProgress<>::recoverWith(loadPool<T>(name, path, count), [](const Exception& error) {
        engine::Log::error(error.message());
        return FutureWithProgress<>::success(false);
    });
}

// A fresh effect, or none when its template isn't there.
template <class T>
engine::Link<T> takeEffect(const std::string& name) {
    const auto& pools = TorqStage::CharacterControllerAssetsPool<std::string, T>::instance();
    return pools->isAssetLoaded(name) ? pools->getControllerInstance(name) : nullptr;
}

}  // namespace Kelmar::inline Hoardkeep
