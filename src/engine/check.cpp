#include "engine/check.h"

#include <algorithm>

#include "engine/audio.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/sprite.h"

namespace engine {
namespace {

void lookBelow(const SceneObject& object, const std::function<void(const SceneObject&)>& look) {
    look(object);
    for (const auto& child : object.children()) lookBelow(*child, look);
}

}  // namespace

int Check::content(const std::function<void(const SceneObject&)>& look) {
    const auto names = Resources::names();
    // Atlases first: templates name their sprites.
    for (const std::string& name : names)
        if (name.ends_with(".atlas")) SpriteAtlas::bind(as<SpriteAtlas>(Resources::whole(name)));
    for (const std::string& name : names) {
        const Ref<Object> asset = Resources::whole(name);
        if (const auto tree = as<SceneObject>(asset)) lookBelow(*tree, look);
        if (const auto scene = as<SceneFile>(asset))
            for (const auto& object : scene->objects) lookBelow(*object, look);
    }
    for (const std::string& sprite : Sprite::missing()) Log::error("There is no sprite \"" + sprite + "\"");
    Audio::checkFiles();
    const auto lines = Log::lines();
    return static_cast<int>(std::count_if(lines.begin(), lines.end(), [](const Log::Line& line) { return line.level >= Log::Level::Error; }));
}

}  // namespace engine
