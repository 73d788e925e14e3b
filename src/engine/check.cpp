#include "engine/check.h"

#include <algorithm>

#include "engine/audio.h"
#include "engine/components.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/sprite.h"

namespace engine {
namespace {

// Every sound that a template names.
void checkSounds(const Type& type, void* value, const SceneObject& object) {
    if (*type.info == typeid(std::string)) {
        const auto& text = *static_cast<const std::string*>(value);
        if (!text.starts_with("event:/")) return;
        const auto known = Audio::events();
        if (std::find(known.begin(), known.end(), text) == known.end())
            Log::error("There is no sound \"" + text + "\" for " + object.path());
    } else if (type.each) {
        type.each(value, [&](const void*, const void* element) {
            checkSounds(type.element(), const_cast<void*>(element), object);
        });
    } else {
        for (const auto& member : type.members) checkSounds(member.type(), member.at(value), object);
    }
}

void checkSounds(const SceneObject& object) {
    for (const auto& component : object.components())
        if (const ComponentClass* kind = Components::find(*component))
            checkSounds(*kind->type, kind->self(component.get()), object);
}

void lookBelow(const SceneObject& object, const std::function<void(const SceneObject&)>& look) {
    look(object);
    checkSounds(object);
    for (const auto& child : object.children()) lookBelow(*child, look);
}

}  // namespace

void Check::bindAtlases() {
    for (const std::string& name : Resources::names())
        if (name.ends_with(".atlas")) SpriteAtlas::bind(as<SpriteAtlas>(Resources::whole(name)));
}

void Check::content(const std::function<void(const SceneObject&)>& look) {
    for (const std::string& name : Resources::names()) {
        const Ref<Object> asset = Resources::whole(name);
        if (const auto tree = as<SceneObject>(asset)) lookBelow(*tree, look);
        if (const auto scene = as<SceneFile>(asset))
            for (const auto& object : scene->objects) lookBelow(*object, look);
    }
    for (const std::string& sprite : Sprite::missing()) Log::error("There is no sprite \"" + sprite + "\"");
    Audio::checkFiles();
}

int Check::errors() {
    const auto lines = Log::lines();
    return static_cast<int>(std::count_if(lines.begin(), lines.end(),
                                          [](const Log::Line& line) { return line.level >= Log::Level::Error; }));
}

}  // namespace engine
