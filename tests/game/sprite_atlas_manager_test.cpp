/*
 * Checks that sprites and atlases find each other by name, whichever is asked for first. A sprite
 * or a future waits without a result until its atlas arrives, either loaded by path through the
 * manager or handed over from outside. Removing an atlas takes its sprites away, and later
 * requests wait again. The manager is a shared instance, which the fixture initializes before each
 * test.
 */
#include "game/shell/sprite_atlas_manager.h"

#include "tests/engine/running_engine.h"

using namespace Kelmar;
using engine::Sprite;
using engine::SpriteAtlas;

namespace {

class Atlases : public RunningEngine {
protected:
    Atlases() { manager.initialize(); }
    static Ref<SpriteAtlas> drawn(const std::string& name) {
        const auto atlas = std::make_shared<SpriteAtlas>(name);
        const auto egg = Sprite::of(std::make_shared<engine::Texture>(4, 4));
        egg->name = "roost";
        atlas->add(egg);
        return atlas;
    }
    SpriteAtlasManager& manager = *SpriteAtlasManager::instance();
};

TEST_F(Atlases, ATemplatesSpriteAppearsWithItsAtlas) {
    const auto sprite = Sprite::named("chest/chest_RareChest_open");
    EXPECT_TRUE(engine::Log::contains("Request atlas: chest"));
    const auto wanted = manager.getSpriteAtlas("chest");
    EXPECT_FALSE(sprite->texture);
    const auto load = manager.loadAtlas({"Atlas/chest", "Atlas/nothing"});
    steps(3);
    EXPECT_TRUE(load->isSuccess());
    EXPECT_TRUE(sprite->texture);
    EXPECT_EQ(wanted->value()->name(), "chest");
    EXPECT_TRUE(engine::Log::contains("Atlas Registered: chest"));
    // An atlas that is already loaded needs no further steps.
    EXPECT_TRUE(manager.loadAtlas({"Atlas/chest"})->isCompleted());
}

TEST_F(Atlases, AnAtlasMayComeAndGoWithoutTheManager) {
    const auto worlds = drawn("worlds");
    const auto wanted = manager.getSpriteAtlas("worlds");
    manager.onAtlasLoadedExternal(worlds);
    EXPECT_EQ(wanted->value(), worlds);
    EXPECT_TRUE(manager.getSprite("roost"));
    manager.onAtlasLoadedExternal(worlds);
    EXPECT_TRUE(engine::Log::contains("Atlas has already been loaded: worlds"));

    manager.removeAtlas(worlds);
    EXPECT_FALSE(manager.getSprite("roost"));
    EXPECT_FALSE(manager.getSpriteAtlas("worlds")->isCompleted());
    manager.removeAtlas(worlds);
    EXPECT_TRUE(engine::Log::contains("Atlas has not been loaded: worlds"));
    // This is a new object under the removed one's name. The name is still registered, so the
    // message differs from the one for the same object.
    manager.onAtlasLoadedExternal(drawn("worlds"));
    EXPECT_TRUE(engine::Log::contains("Atlas has already been registered: worlds"));
}

}  // namespace
