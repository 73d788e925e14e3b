/*
 * Calls the loaders from `configTables` in their order and joins their futures into one, kept for
 * later calls.
 */
#include "rules/flow/config_data_loader.h"

#include "rules/features.h"

namespace Kelmar::inline Hoardkeep {

const Ref<ConfigDataLoader>& ConfigDataLoader::instance() { return singleton<ConfigDataLoader>(); }

ConfigDataLoader::ConfigDataLoader() : loaders_(configTables()) {}

Ref<FutureWithProgress<bool>> ConfigDataLoader::load(const Ref<IAssetStorage>& storage, bool buildBytes) {
    // The first call's storage and `buildBytes` hold; later arguments are ignored.
    if (loading_) return loading_;
    std::vector<Ref<FutureWithProgress<bool>>> tables;
    for (IConfigInfoLoader* table : loaders_) tables.push_back(table->loadConfig(storage, buildBytes));
    loading_ = FutureWithProgress<>::sequence(tables)->map([](const std::vector<bool>&) { return true; });
    return loading_;
}

}  // namespace Kelmar::inline Hoardkeep
