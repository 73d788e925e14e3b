// A small game starts as the real one does: through its states to a panel on the screen.

#include <gmock/gmock.h>

#include "engine/files.h"
#include "host/assets/asset_manager.h"
#include "host/schedule/scheduler.h"
#include "host/state/game_state_machine.h"
#include "host/tables/config_info.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

enum class Step { None, Tables, Assets, Playing };
BOOST_DESCRIBE_ENUM(Step, None, Tables, Assets, Playing)
using State = GameFlowState<Step>;
using Machine = GameStateMachine<Step>;

struct TextInfo {
    std::string key, English;
};
// The described names are also the columns of the table, so they have to match the keys in the row
// that TablesState writes.
BOOST_DESCRIBE_STRUCT(TextInfo, (), (key, English))
struct TextInfoManager : ExcelConfigInfoManager<std::string, Ref<TextInfo>, TextInfoManager> {
    TextInfoManager() : ExcelConfigInfoManager([](const Ref<TextInfo>& row) { return row->key; }) {}
    // The prefix decides the file name: "TextInfo" is looked for as "TextInfo.bytes".
    std::string dataPrefix() const override { return "TextInfo"; }
};

// What a player would see of the start.
struct Start {
    // Belongs to the test; the states hold a reference to it and report through it. This flag goes
    // the other way and tells AssetsState where to load from.
    bool bundles = false;
    std::vector<float> progress;
    engine::Link<engine::SceneObject> panel;
    int minutes = 0;
};

struct TablesState final : State {
    Step gameState() const override { return Step::Tables; }
    void onEnter(const Param&, Step) override {
        const std::string folder = engine::Paths::data() + "/ConfigData";
        engine::Files::makeFolder(folder);
        // The state writes its own table first, so the load below finds one row in a fresh folder.
        engine::Files::writeQuickly(folder + "/TextInfo.bytes", R"([{"key": "title", "English": "Eggs"}])");
        // Just success leads on. If the table cannot be loaded, the machine stays in this state
        // and the test ends by its time limit.
        TextInfoManager::instance()->loadConfig(std::make_shared<WebStorage>(folder))->onSuccess([this](bool) {
            goToState(Step::Assets);
        });
    }
    void onExit(Step) override {}
};

struct AssetsState final : State {
    explicit AssetsState(Start& start) : start(start) {}
    Step gameState() const override { return Step::Assets; }
    void onEnter(const Param&, Step) override {
        // Built-in resources need no preparation, so the manifest and the bundles are skipped.
        if (!start.bundles) return loadPanel();
        const std::string folder = engine::Paths::streaming() + "/AssetBundles";
        const auto manifest = std::make_shared<AssetManifestLoader>();
        // Three steps that must follow one another: read the manifest, hand it to the bundle
        // loader, and start that loader with "main". The lambda holds the manifest by shared
        // pointer, since onEnter has returned long before it runs.
        manifest->initialize(std::make_shared<WebStorage>(folder), "Android")
            ->flatmap(attempt([manifest, folder](bool) {
                AssetBundleLoader::instance()->initAssetManifest(*manifest);
                return AssetBundleLoader::instance()->initialize(std::make_shared<LocalWebPersistentCacheStorage>(),
                                                                 folder, {"main"});
            }))
            ->onSuccess([this](bool) { loadPanel(); });
    }
    void onExit(Step) override {}
    void loadPanel() {
        const auto& assets = AssetManager::instance();
        const auto panel = assets->requireAssetAsync<engine::SceneObject>("Common/popup");
        // The texture is asked for after the panel has come, so the work falls into two parts and
        // the bar has a point between start and end to show.
        const auto art =
            panel->flatmap([&](const auto&) { return assets->requireAssetAsync<engine::Texture>("LocalUI/tower"); });
        // The panel and the texture are of different types, and a sequence takes futures of one
        // type, so each is mapped to a plain true.
        const auto all = FutureWithProgress<>::sequence<bool>(
            {panel->map([](const auto&) { return true; }), art->map([](const auto&) { return true; })});
        FutureWithProgress<>::reportProgressPerFrame(
            all, Procedure<float>([this](float progress) { start.progress.push_back(progress); }));
        all->onSuccess([this, panel](const auto&) {
            // The loaded value is a template; the scene gets a copy of it. The copy is made before
            // the change of state, so the panel is there as soon as the test sees Playing.
            start.panel = engine::Scene::instantiate(engine::Link<engine::SceneObject>(panel->value()));
            goToState(Step::Playing);
        });
    }
    Start& start;
};

struct PlayingState final : State {
    explicit PlayingState(Start& start) : start(start) {}
    Step gameState() const override { return Step::Playing; }
    void onEnter(const Param&, Step) override {
        // The counter shows that the scheduler keeps running after the start.
        SchedulerFactory::getScheduler()->addRepeatedFrameTimeSchedule(60, 60, [this] { ++start.minutes; });
    }
    void onExit(Step) override {}
    Start& start;
};

// Throws in each frame, to show that one failing component neither stops the engine nor keeps the
// game from starting. The message must turn up in the log.
struct Broken final : engine::Component {
    void onFrame(float) override { throw Error("broken in every frame"); }
    BOOST_DESCRIBE_CLASS(Broken, (engine::Component), (), (), ())
};

class Boot : public RunningEngine, public testing::WithParamInterface<bool> {};

TEST_P(Boot, ReachesThePanelWithAMovingBarAndPlaysOn) {
    Start start;
    start.bundles = GetParam();
    // The factory needs its constructor before PlayingState asks it for a scheduler.
    SchedulerFactory::setConstructor(&make<Scheduler>);
    engine::Scene::create("broken")->add<Broken>();
    const auto& machine = Machine::instance();
    machine->registerState(std::make_shared<TablesState>(), "boot");
    machine->registerState(std::make_shared<AssetsState>(start), "boot");
    machine->registerState(std::make_shared<PlayingState>(start), "game");
    // The three states are registered before the first change, because each one names the next by
    // its step and the machine has to find it.
    machine->changeState(Step::Tables);
    ASSERT_TRUE(
        engine::Engine::runUntil([&] { return machine->currentGameState()->gameState() == Step::Playing; }, 10));
    EXPECT_EQ(TextInfoManager::instance()->get("title")->English, "Eggs");
    EXPECT_TRUE(start.panel && start.panel->active());
    // At least one reported value must lie strictly between 0 and 1; a bar that jumps from empty
    // to full would fail here.
    EXPECT_THAT(start.progress, testing::Contains(testing::AllOf(testing::Gt(0), testing::Lt(1))));
    // These steps reach the second call of the repeated schedule but not the third, so the count
    // shows repetition as well as pace.
    steps(1250);
    EXPECT_EQ(start.minutes, 2);
    EXPECT_TRUE(engine::Log::contains("broken in every frame"));
}

// The whole start runs twice: with false from the built-in resources and with true from the
// bundles.
INSTANTIATE_TEST_SUITE_P(Content, Boot, testing::Bool(),
                         [](const auto& info) { return info.param ? "FromBundles" : "BuiltIn"; });

}  // namespace
}  // namespace TorqStage
