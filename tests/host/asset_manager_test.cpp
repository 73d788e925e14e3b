/*
 * Loads real panels through the asset manager, first from the built-in resources and, once a test
 * calls switchBundlesOn, from the bundle "main". Switching on reads the manifest, hands it to the
 * bundle loader and starts that loader with a counting cache, after which the same asset paths are
 * served from bundles. Loads are futures that move on while the engine runs, so most results pass
 * through finished(), which drives the engine. The counts kept by the cache tell whether a bundle
 * was shared or fetched anew. Weak pointers tell whether an asset is still held.
 */
#include "host/assets/asset_manager.h"

#include <gmock/gmock.h>

#include "engine/files.h"
#include "engine/graphic.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

using engine::SceneObject;

// The files beside the game, counting how often each is asked for. Those in `missing` are not there.
struct CountingCache final : ICacheStorage {
    bool cacheFull() const override { return false; }
    // The key is what follows the last slash, so ".../AssetBundles/main" is counted as "main". A
    // file named in missing is looked for under a path that does not exist, so the failure comes
    // from the real storage and looks as it would in the game.
    Ref<Future<GetResult>> getFile(const std::string& path, const std::string& version) override {
        const std::string name = path.substr(path.rfind('/') + 1);
        ++asked[name];
        versions[name] = version;
        return files.getFile(missing.contains(name) ? path + ".nowhere" : path, version);
    }
    // Fetching in advance does nothing, so the counts stand for direct requests.
    void prefetch(const std::string&, const std::string&) override {}

    LocalWebPersistentCacheStorage files;
    std::map<std::string, int> asked;
    std::map<std::string, std::string> versions;
    std::set<std::string> missing;
};

class Assets : public RunningEngine {
protected:
    const Ref<AssetManager> assets = AssetManager::instance();
    const Ref<CountingCache> cache = std::make_shared<CountingCache>();

    template <class F>
    F finished(F future) {
        // A future that does not end in time marks the test as failed but is still returned,
        // because an EXPECT does not leave the function.
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }, 10));
        return future;
    }
    // The returned future may be a failure, and the caller has to look at it. With an empty list
    // no bundle is required at the start, and "main" is fetched when the first asset needs it.
    Ref<FutureWithProgress<bool>> switchBundlesOn(const std::vector<std::string>& required = {"main"}) {
        const std::string folder = engine::Paths::streaming() + "/AssetBundles";
        const auto manifest = std::make_shared<AssetManifestLoader>();
        // The manifest must be read to its end before it is handed over, since the bundle loader
        // is given its contents on the next line.
        finished(manifest->initialize(std::make_shared<WebStorage>(folder), "Android"));
        AssetBundleLoader::instance()->initAssetManifest(*manifest);
        return finished(AssetBundleLoader::instance()->initialize(cache, folder, required));
    }
    // The panel as a player sees it.
    static std::string shown(const Ref<SceneObject>& panel) {
        // A copy is put into the scene and described by its name and its images, "+" for one with
        // a sprite and "-" for one without. A panel with one filled and one empty image would read
        // "popup icon+ frame-". The copy is destroyed again, so that later calls start from the
        // same scene.
        const auto copy = engine::Scene::instantiate(engine::Link<SceneObject>(panel));
        std::string parts = copy->name();
        for (const auto& image : copy->getAllInChildren<engine::Image>(true))
            parts += " " + image->object().name() + (image->sprite() ? "+" : "-");
        engine::Scene::destroy(copy);
        return parts;
    }
    std::string loadedPanel() {
        const auto load = finished(assets->requireAssetAsync<SceneObject>("Common/popup"));
        return load->isSuccess() ? shown(load->value()) : "nothing";
    }
};

TEST_F(Assets, TheSamePanelComesFromBundlesAndFromTheBuiltInResources) {
    // This has to be read before the bundles are switched on, as the same path then leads to them.
    const std::string builtIn = loadedPanel();
    // Without at least one sprite, two panels that had both lost their pictures would compare as
    // equal.
    EXPECT_THAT(builtIn, testing::HasSubstr("+"));
    ASSERT_TRUE(switchBundlesOn()->isSuccess());
    EXPECT_EQ(loadedPanel(), builtIn);
    // The start already fetched the bundle, and loading the panel reuses it.
    EXPECT_EQ(cache->asked["main"], 1);
    EXPECT_EQ(cache->versions["main"].size(), 32u);
}

TEST_F(Assets, OneLoadServesAllWhoAskUntilTheNextFlush) {
    auto first = assets->loadAssetAsync<SceneObject>("Common/popup");
    // Asked for while the first load still runs, so both requests must end with the very same
    // object.
    auto second = assets->loadAssetAsync<SceneObject>("Common/popup");
    finished(first);
    EXPECT_EQ(finished(second)->value(), first->value());
    EXPECT_TRUE(assets->loadAssetAsync<SceneObject>("Common/popup")->isSuccess());  // at once

    const std::weak_ptr<SceneObject> asset = first->value();
    assets->flush();
    EXPECT_TRUE(assets->loadAssetAsync<SceneObject>("Common/popup")->isSuccess());  // still held here
    // Both futures own the asset. They must let go before the second flush, or the asset would
    // survive it as it survived the first.
    first = second = {};
    assets->flush();
    engine::Resources::unloadUnused();
    EXPECT_TRUE(asset.expired());  // nobody but the cache knew it
    // A load that is not complete at once shows that the manager had forgotten the asset and
    // starts over.
    EXPECT_FALSE(assets->loadAssetAsync<SceneObject>("Common/popup")->isCompleted());
}

TEST_F(Assets, AMissingAssetIsNoneOrAFailure) {
    // From the built-in resources a missing asset is a success with an empty value;
    // requireAssetAsync turns that into a failure with a message. With bundles, loadAssetAsync
    // itself fails.
    const auto none = finished(assets->loadAssetAsync<SceneObject>("Common/nothing"));
    ASSERT_TRUE(none->isSuccess());
    EXPECT_FALSE(none->value());
    std::string message;
    finished(assets->requireAssetAsync<SceneObject>("Common/nothing"))->onFailure([&](const Exception& error) {
        message = error.message();
    });
    EXPECT_EQ(message, "Asset \"Common/nothing\" does not exist.");
    switchBundlesOn();
    EXPECT_TRUE(finished(assets->loadAssetAsync<SceneObject>("Common/nothing"))->isFailure());
}

TEST_F(Assets, AnAssetAskedForAsAnotherKindFailsAndNobodyWaitsForEver) {
    const auto popup = assets->loadAssetAsync<SceneObject>("Common/popup");
    // The path is the same and the first load is still under way, so the wrong kind must fail
    // without dragging the right one along.
    const auto texture = assets->loadAssetAsync<engine::Texture>("Common/popup");
    EXPECT_TRUE(finished(texture)->isFailure());
    EXPECT_TRUE(finished(popup)->isSuccess());
}

TEST_F(Assets, ALostBundleFailsItsRequestsAndIsAskedForAgain) {
    cache->missing = {"main"};
    EXPECT_TRUE(switchBundlesOn()->isFailure());
    EXPECT_FALSE(AssetBundleLoader::instance()->initialized());
    // The file is back, and the next load has to ask the cache again instead of repeating the
    // remembered failure. That makes two requests for "main".
    cache->missing = {};
    const auto& bundles = AssetBundleLoader::instance();
    EXPECT_TRUE(finished(bundles->loadAssetAsync<SceneObject>("Assets/Resources/Common/popup", true))->isSuccess());
    EXPECT_EQ(cache->asked["main"], 2);
}

TEST_F(Assets, BundlesCanBeUnloadedAtAnyMoment) {
    // Nothing is required here, so the bundle is first fetched by the load of the popup, and the
    // flush falls into the middle of it.
    switchBundlesOn({});
    const auto& bundles = AssetBundleLoader::instance();
    const auto running = assets->loadAssetAsync<SceneObject>("Common/popup");
    bundles->flush();  // goes on and stays shared
    const auto other = assets->loadAssetAsync<SceneObject>("Common/row");
    EXPECT_TRUE(finished(running)->isSuccess());
    EXPECT_TRUE(finished(other)->isSuccess());
    EXPECT_EQ(cache->asked["main"], 1);

    // Two requests that both want the bundle gone afterwards.
    const auto one = assets->loadAssetAsync<SceneObject>("Common/label", false, false, false);
    const auto two = assets->loadAssetAsync<SceneObject>("Common/button", false, false, false);
    EXPECT_TRUE(finished(one)->isSuccess());
    EXPECT_TRUE(finished(two)->isSuccess());
    EXPECT_NE(shown(running->value()), "");  // what was loaded stays
    // The bundle left after the two requests above, so this load has to fetch it a second time.
    finished(assets->loadAssetAsync<SceneObject>("Common/icon_button"));
    EXPECT_EQ(cache->asked["main"], 2);
    bundles->unloadBundle("main", true);
    // The first call removed the bundle from the loader's books, so a second one finds no such key
    // and throws.
    EXPECT_THROW(bundles->unloadBundle("main", true), KeyNotFoundError);
}

TEST_F(Assets, WhatNobodyUsesLeavesWithTheBundles) {
    switchBundlesOn();
    // The future is gone at the end of this statement and the pointer is weak, so from here on the
    // manager alone keeps the popup alive.
    const std::weak_ptr<SceneObject> unused = finished(assets->loadAssetAsync<SceneObject>("Common/popup"))->value();
    const auto used = finished(assets->loadAssetAsync<SceneObject>("Common/row"))->value();
    EXPECT_FALSE(unused.expired());
    assets->flushBundles();
    EXPECT_TRUE(unused.expired());
    // An asset still held elsewhere is found again at once, as the same object, even though its
    // bundle has been dropped.
    EXPECT_EQ(assets->loadAssetAsync<SceneObject>("Common/row")->value(), used);
}

TEST_F(Assets, ThePanelShowsWhileCountedLoadsRun) {
    bool shown = false;
    assets->setMinLoadingUI([&](bool show) { shown = show; });
    const auto one = assets->loadAssetAsync<SceneObject>("Common/popup", true);
    const auto two = assets->loadAssetAsync<SceneObject>("Common/row", true);
    EXPECT_TRUE(shown);
    finished(one);
    // Both loads may end in the same frame. The panel must therefore follow the second load, not
    // simply be expected to stay.
    EXPECT_EQ(shown, !two->isCompleted());
    finished(two);
    EXPECT_FALSE(shown);
    switchBundlesOn();
    finished(assets->loadAssetAsync<SceneObject>("Common/nothing", true));  // a failure counts too
    EXPECT_FALSE(shown);
}

}  // namespace
}  // namespace TorqStage
