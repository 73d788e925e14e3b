/*
 * Writes small bundle files into the content folder and loads templates, sprite atlases and scenes
 * out of them. Loads answer with futures that loaded() completes by running the engine. A bundle
 * that does not exist gives an empty result and not a failed future. The files are removed again
 * after each test.
 */
#include "host/assets/local_asset_bundle_loader.h"

#include "engine/files.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

class LocalBundles : public RunningEngine {
protected:
    // Members are initialised before this body, so the folder's path is ready. The component is
    // registered because the atlas template names it.
    LocalBundles() {
        engine::Components::add<SpriteAtlasHolder>();
        engine::Files::makeFolder(folder);
    }
    ~LocalBundles() override {
        // Other tests may be running beside this one, with files of their own.
        for (const std::string& name : written) engine::Files::remove(folder + "/" + name);
    }
    void write(const std::string& name, const std::string& asset, const std::string& json) {
        written.push_back(name);
        // The index maps the asset's path to its length in bytes: for the nest it is
        // {"Assets/Resources/nest.template": 31}. The header gives the length of the index, and
        // the contents follow directly after it.
        const std::string index = "{\"Assets/Resources/" + asset + "\": " + std::to_string(json.size()) + "}";
        engine::Files::writeSafely(folder + "/" + name, "BUNDLE " + std::to_string(index.size()) + "\n" + index + json);
    }
    template <class F>
    static auto loaded(F future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }, 10));
        return future->value();
    }

    const std::string folder = engine::Paths::content() + "/AssetBundles";
    std::vector<std::string> written;
    const Ref<LocalAssetBundleLoader> bundles = LocalAssetBundleLoader::instance();
};

TEST_F(LocalBundles, TemplatesComeFromBundlesOfTheirOwn) {
    write("nest.ui", "nest.template", R"({"children": [{"name": "egg"}]})");
    // The file is nest.ui: names are looked up in lower case, so "Nest" and "NEST" mean the same
    // bundle.
    const auto nest = loaded(bundles->loadUI("Nest"));
    ASSERT_TRUE(nest);
    EXPECT_EQ(nest->children().size(), 1u);
    engine::Files::remove(folder + "/nest.ui");
    EXPECT_EQ(loaded(bundles->loadUI("NEST")), nest);  // opened once
    // The kinds are kept apart: a loaded UI template is not handed out as an effect of the same
    // name.
    EXPECT_FALSE(loaded(bundles->loadEffect("nest")));

    write("eggs.atlas", "eggs.template", R"({"SpriteAtlasHolder": {"atlasName": "eggs", "sprites": ["basic/white"]}})");
    const auto holder = loaded(bundles->loadSpriteAtlasHolder("eggs"));
    ASSERT_TRUE(holder);
    ASSERT_EQ(holder->sprites.size(), 1u);
    EXPECT_EQ(holder->sprites[0]->name, "white");
    // Loading the holder through the bundle loader does not make its sprites known by name;
    // loadAtlasHolder() does.
    EXPECT_FALSE(SpriteAtlasHolder::tryGetSprite("white"));
    EXPECT_TRUE(loaded(SpriteAtlasHolder::loadAtlasHolder("eggs")));
    EXPECT_EQ(SpriteAtlasHolder::tryGetSprite("white"), holder->sprites[0]);
    EXPECT_FALSE(loaded(SpriteAtlasHolder::loadAtlasHolder("nothing")));
}

TEST_F(LocalBundles, ASceneStartsInPlaceOfThePresentOne) {
    write("dungeon.scene", "scenes/dungeon.scene", R"([{"name": "dragon"}])");
    const auto dungeon = loaded(bundles->loadDungeon("dungeon"));
    engine::Scene::create("tower");
    dungeon->start();
    // The change of scene takes effect while the engine steps, and the tower goes with the old
    // scene.
    steps(2);
    EXPECT_TRUE(engine::Scene::find("dragon"));
    EXPECT_FALSE(engine::Scene::find("tower"));
    dungeon->unload();
    // Unloading leaves the running scene alone, but the dungeon cannot be started again
    // afterwards.
    EXPECT_TRUE(engine::Scene::find("dragon"));
    EXPECT_ANY_THROW(dungeon->start());
    // A dungeon without a file still gives an object, one whose bundle is empty.
    EXPECT_FALSE(loaded(bundles->loadDungeon("nothing"))->bundle());
}

}  // namespace
}  // namespace TorqStage
