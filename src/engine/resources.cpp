#include "engine/resources.h"

#include "core/main_thread.h"
#include "engine/files.h"
#include "engine/log.h"

namespace engine {
namespace {

constexpr std::string_view root = "Assets/Resources/";

Ref<Bundle> bundle;
std::map<std::string, Ref<Object>, std::less<>> kept;

}  // namespace

Ref<Object> Resources::loadAny(std::string_view path, std::type_index type) {
    if (!bundle) return {};
    std::string name = std::string(root) + std::string(path) + AssetKinds::endingOf(type);
    if (type == typeid(Object))  // any kind: the first file of that path
        for (const auto& there : bundle->names())
            if (there.starts_with(name + ".")) {
                name = there;
                break;
            }
    return whole(name);
}

Ref<Object> Resources::whole(std::string_view name) {
    assertMainThread();
    if (const auto at = kept.find(name); at != kept.end()) return at->second;
    Ref<Object> loaded = bundle->load<Object>(name);
    if (loaded) kept.emplace(name, loaded);
    return loaded;
}

void Resources::unloadUnused() {
    // Dropping a template may free the art that only it used.
    while (std::erase_if(kept, [](const auto& entry) { return entry.second.use_count() == 1; }) > 0) {
    }
}

std::vector<std::string> Resources::names() { return bundle ? bundle->names() : std::vector<std::string>(); }

void Resources::open(const std::string& file) {
    kept.clear();
    bundle = Files::exists(file) ? Bundle::read(Files::map(file)) : Ref<Bundle>();
    if (!bundle) Log::error("The game's content is missing: " + file);
}

void Resources::reset() {
    kept.clear();
    bundle = {};
}

}  // namespace engine
