/*
 * Checks that a holder is found from a scene object near it, and that its sprites can be found by
 * name for as long as the holder exists.
 */
#include "host/sprite_atlas_holder.h"

#include "host/scene_extension.h"
#include "tests/engine/running_engine.h"

using namespace TorqStage;

class AtlasHolders : public RunningEngine {};

TEST_F(AtlasHolders, SpritesAreFoundWhileTheirHolderLives) {
    const auto top = engine::Scene::create("top"), middle = engine::Scene::create("middle", top),
               leaf = engine::Scene::create("leaf", middle);
    const auto holder = top->add<SpriteAtlasHolder>();
    EXPECT_EQ(SceneObjectExtension::getComponentInSelfOrParent<SpriteAtlasHolder>(*top), holder);
    EXPECT_EQ(SceneObjectExtension::getComponentInSelfOrParent<SpriteAtlasHolder>(*middle), holder);
    // The holder is two levels up, and the search ends at the direct parent.
    EXPECT_FALSE(SceneObjectExtension::getComponentInSelfOrParent<SpriteAtlasHolder>(*leaf));

    const auto egg = std::make_shared<engine::Sprite>();
    egg->name = "egg";
    // The empty entry comes first, so the lookup has to get past it.
    holder->sprites = {nullptr, egg};
    EXPECT_EQ(SpriteAtlasHolder::tryGetSprite("egg"), egg);
    EXPECT_FALSE(SpriteAtlasHolder::tryGetSprite("eg"));
    engine::Scene::destroy(top);
    EXPECT_FALSE(SpriteAtlasHolder::tryGetSprite("egg"));
}
