#pragma once

#include "core/process_wide.h"
#include "host/tables/config_info.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Knows every table of the game, and loads them once.
class ConfigDataLoader final : public Object {
public:
    ConfigDataLoader();
    static const Ref<ConfigDataLoader>& instance() { return singleton<ConfigDataLoader>(); }
    // Succeeds when all of them have loaded; later calls give the same future. With `buildBytes` the tables make their
    // files first.
    Ref<FutureWithProgress<bool>> load(const Ref<IAssetStorage>& storage, bool buildBytes = false);
    const std::vector<IConfigInfoLoader*>& loaders() const { return loaders_; }

private:
    std::vector<IConfigInfoLoader*> loaders_;
    Ref<FutureWithProgress<bool>> loading_;
};

}  // namespace Kelmar::inline Hoardkeep
