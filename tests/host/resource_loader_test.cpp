/*
 * Loads assets from a made-up server and checks which bundles are fetched, how often and in what
 * order. The fixture answers requests under "store:" from a map of files and can refuse a file a
 * given number of times. A loader first reads the main manifest and those of the bundles, and then
 * fetches bundles as assets are asked for. Fetched bundles outlast their loader, so a second
 * loader in the same test finds them again.
 */
#include "host/assets/resource_loader.h"

#include <gmock/gmock.h>

#include "engine/files.h"
#include "engine/resources.h"
#include "engine/time.h"
#include "engine/web.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

using engine::SceneObject;
using engine::Web;
using testing::ElementsAre;

// Puts the header, the index and the contents together. For the colours this gives "BUNDLE 29", a
// line break, {"Assets/Shop/colour.txt": 3} and then "red".
std::string bundle(const std::string& index, const std::string& files) {
    return "BUNDLE " + std::to_string(index.size()) + "\n" + index + files;
}

// A server with three bundles: the shop needs the buttons, which need the colours.
class ServerBundles : public RunningEngine {
protected:
    ServerBundles() {
        add("shop", "Assets/Shop/shop.txt", "eggs for sale");
        add("buttons", "Assets/Shop/button.txt", "buy");
        add("colours", "Assets/Shop/colour.txt", "red");
        const std::string needs =
            R"({"shop": {"dependencies": ["buttons"]}, "buttons": {"dependencies": ["colours"]}, "colours": {"dependencies": []}})";
        // The main manifest is a bundle too, whose one asset lists what each bundle needs
        // directly.
        files["main"] = bundle("{\"assetbundlemanifest\": " + std::to_string(needs.size()) + "}", needs);
        Web::serve("store:", [this](const Web::Asked& asks) -> std::optional<std::string> {
            // Cuts off "store:/", seven characters, so that "store:/shop" becomes "shop".
            const std::string name = asks.address.substr(7);
            // Requests for a file's size use another method and are not noted, so the list holds
            // real downloads.
            if (asks.method == "GET") asked.push_back(name);
            // Any request uses up a refusal, whatever its method; sending nothing back reaches the
            // loader as a 404.
            if (const int left = failures[name]; left > 0) return --failures[name], std::nullopt;
            const auto file = files.find(name);
            return file == files.end() ? std::nullopt : std::optional(file->second);
        });
    }
    void add(const std::string& name, const std::string& path, const std::string& text) {
        // Has to come before the manifest, which contains the hash of these bytes. Adding a name
        // again with other text therefore changes the hash, and that marks an older copy as
        // outdated, since the CRC stays the same.
        files[name] = bundle("{\"" + path + "\": " + std::to_string(text.size()) + "}", text);
        files[name + ".manifest"] =
            "ManifestFileVersion: 0\nCRC: 4000000000\nHashes:\n  AssetFileHash:\n    format: 1\n    value: " +
            engine::Hash128::of(files[name]).toString() + "\nAssets:\n- " + path + "\nDependencies: []\n";
    }
    template <class F>
    static F finished(F future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }, 30));
        return future;
    }
    // Gives a new loader with its manifests read, then forgets those requests, so that the tests
    // see just the bundles fetched afterwards.
    Ref<ResourceLoader> start(DependencyOption option = DependencyOption::RECURSIVE_DEPENDENCIES) {
        const auto loader = make<ResourceLoader>();
        EXPECT_TRUE(finished(loader->initAndCheckAssets("store:/", "main", true, option))->isSuccess());
        asked.clear();
        return loader;
    }
    // Failures come back as text with "! " in front, so one comparison covers both outcomes.
    static std::string textOf(const Ref<Future<Ref<engine::TextAsset>>>& load) {
        return finished(load)->isSuccess() ? load->value()->text : "! " + load->exception().message();
    }

    std::map<std::string, std::string> files;
    std::map<std::string, int> failures;  // how often a file is still refused
    std::vector<std::string> asked;
};

TEST_F(ServerBundles, AnAssetComesWithAllThatItsBundleNeeds) {
    const auto loader = start();
    std::vector<std::string> told;
    loader->registerOnProgress([&](const std::string& name, std::uint64_t, std::uint64_t) {
        // Progress is reported many times for a bundle, so repeats in a row are noted once.
        if (told.empty() || told.back() != name) told.push_back(name);
    });
    int started = 0, ended = 0;
    const auto onStart = loader->onDownloadStart.register_([&] { ++started; });
    const auto onEnd = loader->onAllDownloadsCompleted.register_([&] { ++ended; });
    BundleCacheStatus status;
    const auto shop = loader->loadAssetAsync<engine::TextAsset>("shop", status);
    EXPECT_EQ(status, BundleCacheStatus::BUNDLE_MISSING);
    const auto colour = loader->loadAssetAsync<engine::TextAsset>("colour", status);  // on its way already
    EXPECT_EQ(textOf(shop), "eggs for sale");
    EXPECT_EQ(textOf(colour), "red");
    // The bundle asked for comes first, then what it needs, level by level. The colours appear
    // once although two loads wait for them.
    EXPECT_THAT(asked, ElementsAre("shop", "buttons", "colours"));
    EXPECT_THAT(told, ElementsAre("shop", "buttons", "colours"));
    // Both loads and all three bundles belong to one run of downloads, with a single start and a
    // single end.
    EXPECT_EQ(std::pair(started, ended), std::pair(1, 1));

    EXPECT_TRUE(loader->loadAssetAsync<engine::TextAsset>("button", status)->isSuccess());  // at once
    EXPECT_EQ(status, BundleCacheStatus::LOADED);
    // An asset of another type gives an empty result, whereas an unknown name throws at once.
    EXPECT_FALSE(loader->loadAsset<SceneObject>("button"));
    EXPECT_ANY_THROW(loader->loadAssetAsync<engine::TextAsset>("nothing"));
}

TEST_F(ServerBundles, AVersionThatIsHereIsNotFetchedAgain) {
    // Without dependencies just the shop itself is fetched, which the last part of the test builds
    // on.
    EXPECT_EQ(textOf(start(DependencyOption::DONT_GET_DEPENDENCIES)->loadAssetAsync<engine::TextAsset>("shop")),
              "eggs for sale");
    EXPECT_THAT(asked, ElementsAre("shop"));
    BundleCacheStatus status;
    EXPECT_EQ(textOf(start(DependencyOption::DONT_GET_DEPENDENCIES)->loadAssetAsync<engine::TextAsset>("shop", status)),
              "eggs for sale");
    EXPECT_EQ(status, BundleCacheStatus::UP_TO_DATE);
    EXPECT_TRUE(asked.empty());
    // The shop is here by now, but the buttons and colours are not, so the status with
    // dependencies is still missing.
    finished(start()->loadAssetAsync<engine::TextAsset>("shop", status));
    EXPECT_EQ(status, BundleCacheStatus::BUNDLE_MISSING);  // what it needs counts too

    add("shop", "Assets/Shop/shop.txt", "sold out");
    const auto loader = make<ResourceLoader>();
    finished(loader->initAndCheckAssets("store:/", "main", false, DependencyOption::DONT_GET_DEPENDENCIES));
    EXPECT_EQ(textOf(loader->loadAssetAsync<engine::TextAsset>("shop", status)), "sold out");
    EXPECT_EQ(status, BundleCacheStatus::OUTDATED);
}

TEST_F(ServerBundles, ManifestsTellWhereAnAssetLiesAndHowItsBundleIsChecked) {
    // The using declarations make these inherited members public, so that the test can call them
    // directly.
    struct Cache : ResourceCache {
        using ResourceCache::getBundleNameByPath, ResourceCache::getCrc, ResourceCache::initAndCheckAssets;
    };
    const auto cache = make<Cache>();
    const auto ready = cache->initAndCheckAssets("store:/", "main", false);
    EXPECT_FALSE(cache->inited());
    finished(ready);
    EXPECT_TRUE(cache->inited());
    EXPECT_EQ(cache->getBundleNameByPath("Assets/Shop/button.txt"), "buttons");
    // This lookup wants the full path; the short name that loadAssetAsync() accepts is an error
    // here.
    EXPECT_THROW(cache->getBundleNameByPath("button"), InvalidOperationError);
    // Above 2147483647, so the checksum must be read as an unsigned number.
    EXPECT_EQ(cache->getCrc("buttons"), 4000000000u);
    EXPECT_THROW(cache->getCrc("nowhere"), KeyNotFoundError);
}

TEST_F(ServerBundles, AMissingManifestIsAskedForFiveTimes) {
    failures["colours.manifest"] = 4;
    const double began = engine::Time::now();
    start();
    // Four refusals are followed by a fifth, successful request, and the waits between them add up
    // to about 15 seconds.
    EXPECT_NEAR(engine::Time::now() - began, 15, 1);
    // One refusal more uses up the fifth attempt as well, and the error reaches the caller.
    failures["colours.manifest"] = 5;
    const auto loader = make<ResourceLoader>();
    const auto checked = loader->initAndCheckAssets("store:/", "main", true, DependencyOption::DONT_GET_DEPENDENCIES);
    EXPECT_EQ(finished(checked)->exception().message(), "HTTP/1.1 404");
}

TEST_F(ServerBundles, AFailedDownloadReachesWhoeverAskedAndHoldsUpNobody) {
    const auto loader = start();
    failures["buttons"] = 2;  // asked for its size, then for itself
    // The shop's own bundle is available, but an asset fails when something its bundle needs
    // cannot be fetched.
    EXPECT_EQ(textOf(loader->loadAssetAsync<engine::TextAsset>("shop")), "! HTTP/1.1 404");
    EXPECT_TRUE(engine::Log::contains("Download failed: buttons"));
    // Both refusals are used up, and the earlier failure does not keep the loader from trying
    // again.
    EXPECT_EQ(textOf(loader->loadAssetAsync<engine::TextAsset>("shop")), "eggs for sale");

    const auto other = start();
    other->setMinimumRequiredAssets({"colours", "nowhere"});
    // The unknown bundle fails the whole download, yet the colours still arrive and can be used.
    EXPECT_TRUE(finished(other->beginDownload())->isFailure());
    EXPECT_TRUE(other->loadAsset<engine::TextAsset>("colour"));
    EXPECT_ANY_THROW(other->beginDownload());
}

}  // namespace
}  // namespace TorqStage
