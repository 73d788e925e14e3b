#pragma once

#include "engine/components.h"
#include "engine/resources.h"
#include "engine/sprite.h"
#include "futures/future_with_progress.h"

namespace TorqStage {

using namespace TorqEngine;

// Brings the sprites of one atlas along. They are found by their names for as long as it is in the scene.
class SpriteAtlasHolder final : public engine::Component {
public:
    static Ref<engine::Sprite> tryGetSprite(std::string_view spriteName);  // or none
    // Brings one for good, from the bundle of its own that lies beside the game. False when there is none.
    static Ref<FutureWithProgress<bool>> loadAtlasHolder(const std::string& name);

    std::string atlasName;
    std::vector<Ref<engine::Sprite>> sprites;

private:
    void onCreated() override;
    void onDestroyed() override;

    BOOST_DESCRIBE_CLASS(SpriteAtlasHolder, (engine::Component), (atlasName, sprites), (), ())
};

}  // namespace TorqStage
