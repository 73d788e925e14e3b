#include "engine/resources.h"

#include "core/main_thread.h"
#include "core/process_wide.h"
#include "engine/files.h"

namespace engine {
namespace {

constexpr std::string_view root = "Assets/Resources/";

struct State {
    Ref<Bundle> bundle;
    std::map<std::string, Ref<Object>, std::less<>> kept;
};
ProcessWide<State> state;

}  // namespace

Ref<Object> Resources::loadAny(std::string_view path, std::type_index type) {
    if (!state->bundle) return {};
    std::string name = std::string(root) + std::string(path) + AssetKinds::endingOf(type);
    if (type == typeid(Object))  // any kind: the first file of that path
        for (const auto& there : state->bundle->names())
            if (there.starts_with(name + ".")) {
                name = there;
                break;
            }
    return whole(name);
}

Ref<Object> Resources::whole(std::string_view name) {
    assertMainThread();
    if (const auto at = state->kept.find(name); at != state->kept.end()) return at->second;
    Ref<Object> loaded = state->bundle->load<Object>(name);
    if (loaded) state->kept.emplace(name, loaded);
    return loaded;
}

void Resources::unloadUnused() {
    // Dropping a template may free the art that only it used.
    while (std::erase_if(state->kept, [](const auto& entry) { return entry.second.use_count() == 1; }) > 0) {
    }
}

std::vector<std::string> Resources::names() {
    return state->bundle ? state->bundle->names() : std::vector<std::string>();
}

void Resources::open(const std::string& file) {
    state->bundle = Files::exists(file) ? Bundle::read(Files::map(file)) : Ref<Bundle>();
    if (!state->bundle) throw Error("The game's content is missing: " + file);
}

}  // namespace engine
