#include "engine/sprite.h"

#include <set>

#include "core/process_wide.h"
#include "engine/log.h"

namespace engine {
namespace {

struct State : Object {
    std::map<std::string, Ref<Sprite>, std::less<>> named;  // by "atlas/name"
    std::set<std::string, std::less<>> requested;
    std::map<std::string, Ref<SpriteAtlas>, std::less<>> bound;
    SmartEvent<std::string, SpriteAtlas::Answer> requests;
    SmartEvent<Ref<SpriteAtlas>> registrations;
};
ProcessWide<State> state;

void take(Sprite& sprite, const SpriteAtlas& atlas) {
    const Ref<Sprite> found = atlas.sprite(sprite.name);
    if (!found) return Log::warning("There is no sprite " + sprite.toString());
    sprite.texture = found->texture;
    sprite.size = found->size;
    sprite.border = found->border;
}

}  // namespace

Ref<Sprite> Sprite::named(std::string_view path) {
    Ref<Sprite>& sprite = state->named[std::string(path)];
    if (sprite) return sprite;
    const std::size_t slash = path.find('/');
    sprite = std::make_shared<Sprite>();
    const Ref<Sprite> made = sprite;  // an answer may add to the map
    made->atlas = path.substr(0, slash);
    if (slash != std::string_view::npos) made->name = path.substr(slash + 1);
    if (const auto atlas = state->bound.find(made->atlas); atlas != state->bound.end())
        take(*made, *atlas->second);
    else if (state->requested.insert(made->atlas).second)
        state->requests.fire(made->atlas, [](const Ref<SpriteAtlas>& atlas) { SpriteAtlas::bind(atlas); });
    return made;
}

Ref<Sprite> Sprite::of(Ref<Texture> texture) {
    auto sprite = std::make_shared<Sprite>();
    sprite->size = texture->size();
    sprite->texture = std::move(texture);
    return sprite;
}

std::vector<std::string> Sprite::missing() {
    std::vector<std::string> names;
    for (const auto& [path, sprite] : state->named)
        if (!sprite->texture) names.push_back(path);
    return names;
}

Ref<Sprite> SpriteAtlas::sprite(std::string_view name) const {
    const auto at = sprites_.find(name);
    return at == sprites_.end() ? Ref<Sprite>() : at->second;
}

void SpriteAtlas::add(Ref<Sprite> sprite) {
    const std::string name = sprite->name;
    sprites_[name] = std::move(sprite);
}

SmartEvent<std::string, SpriteAtlas::Answer>& SpriteAtlas::requested() { return state->requests; }
SmartEvent<Ref<SpriteAtlas>>& SpriteAtlas::registered() { return state->registrations; }

Ref<Sprite> SpriteAtlas::find(std::string_view name) {
    for (const auto& [atlas, sprites] : state->bound)
        if (auto sprite = sprites->sprite(name)) return sprite;
    return {};
}

void SpriteAtlas::bind(const Ref<SpriteAtlas>& atlas) {
    if (!atlas) return;
    state->requested.insert(atlas->name());
    if (std::exchange(state->bound[atlas->name()], atlas) == atlas) return;
    for (const auto& [path, sprite] : state->named)
        if (sprite->atlas == atlas->name()) take(*sprite, *atlas);
    state->registrations.fire(atlas);
}

}  // namespace engine
