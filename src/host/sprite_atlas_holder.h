#pragma once

#include "engine/components.h"
#include "engine/resources.h"
#include "engine/sprite.h"

namespace TorqStage {

using namespace TorqEngine;

// The component of an object or else of its parent, but of nobody further up.
template <class T>
engine::Link<T> getComponentInSelfOrParent(const engine::SceneObject& object) {
    const auto own = object.get<T>();
    const auto parent = object.parent();
    return own || !parent ? own : parent->get<T>();
}

// Brings the sprites of one atlas along. They are found by their names for as long as it is in the scene.
class SpriteAtlasHolder final : public engine::Component {
public:
    static Ref<engine::Sprite> tryGetSprite(std::string_view spriteName);  // or none

    std::string atlasName;
    std::vector<Ref<engine::Sprite>> sprites;

private:
    void onCreated() override;
    void onDestroyed() override;

    BOOST_DESCRIBE_CLASS(SpriteAtlasHolder, (engine::Component), (atlasName, sprites), (), ())
};

}  // namespace TorqStage
