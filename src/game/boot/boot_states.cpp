#include "game/boot/boot_states.h"

#include "engine/files.h"
#include "engine/graphic.h"
#include "engine/log.h"
#include "game/features.h"
#include "game/shell/audio_controller.h"
#include "game/shell/fonts.h"
#include "game/shell/loading_ui_panel.h"
#include "game/shell/sprite_atlas_manager.h"
#include "host/assets/asset_manager.h"
#include "rules/config_data_loader.h"
#include "rules/flow/game_run.h"
#include "ui/graphic_binders.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage;
using TorqStage::UI::UIController;
using enum HoardkeepState;

namespace {

using Loading = Ref<FutureWithProgress<bool>>;

constexpr const char* atlases[] = {"Atlas/charIcon",      "Atlas/Item",    "Atlas/background", "Atlas/worldmap",
                                   "Atlas/iap",           "Atlas/chest",   "Atlas/expedition", "Atlas/accessories",
                                   "Atlas/bountyMission", "Atlas/awaken",  "Atlas/idleCash",   "Atlas/treehouse",
                                   "Atlas/bigImage",      "Atlas/options", "Atlas/shopPopup",  "Atlas/goals"};
constexpr const char* maskShaders[] = {"SoftMaskableText", "SoftMaskableImage", "SoftMaskableSprite", "SoftMask"};

Loading loadMaskShaders() {
    std::vector<Loading> all;
    for (const std::string name : maskShaders)
        all.push_back(AssetManager::instance()
                          ->requireAssetAsync<engine::Shader>("Shaders/" + name)
                          ->map([name](const Ref<engine::Shader>& shader) {
                              engine::SoftMask::registerShader(name, shader);
                              return true;
                          }));
    return FutureWithProgress<>::sequence(all)->map([](const std::vector<bool>&) { return true; });
}

Loading loadPanels() {
    const auto& ui = UIController::instance();
    std::vector<Loading> all;
    for (const auto& panel : Features::instance()->allPanels()) {
        if (panel.onDemand) continue;
        all.push_back(ui->loadPanel(panel.path)->map([](const engine::Link<engine::SceneObject>&) { return true; }));
        ui->attachUI(panel.name(), panel.model());
    }
    return FutureWithProgress<>::sequence(all)->map([](const std::vector<bool>&) { return true; });
}

}  // namespace

void DevBootstrappingState::onEnter(const Param&, HoardkeepState) {
    UILoader::loadLocalUIs()->onSuccess([this](bool) { goToState(InfoLoad); });
}

void DevInfoLoadState::onEnter(const Param&, HoardkeepState) {
    LoadingUIPanel::instance()->showPanel(false, "");
    const auto configStorage = std::make_shared<WebStorage>(engine::Paths::streaming() + "/ConfigData");
    ConfigDataLoader::instance()->load(configStorage)->onComplete([this](const Validation<bool>& outcome) {
        if (!outcome.hasException()) return goToState(AssetBundleLoad);
        engine::Log::error("Info Load Error: " + outcome.exception().message());
    });
}

void DevVersionCheckState::onEnter(const Param&, HoardkeepState) {
    LoadingUIPanel::instance()->showPanel(false, "Loading_InitCheck");
    initManifest();
}

void DevVersionCheckState::initManifest() {
    if (!GameRun::instance()->loadBundle) return goToState(UILoad);
    const std::string bundlePath = engine::Paths::streaming() + "/AssetBundles";
    const auto manifest = std::make_shared<AssetManifestLoader>();
    manifest->initialize(std::make_shared<WebStorage>(bundlePath), "Android")
        ->flatmap(attempt([manifest, bundlePath](bool) {
            const auto& bundles = AssetBundleLoader::instance();
            bundles->initAssetManifest(*manifest);
            return bundles->initialize(std::make_shared<LocalWebPersistentCacheStorage>(), bundlePath, {"main"});
        }))
        ->onSuccess([this](bool) { goToState(UILoad); });
}

void DevUILoadState::onEnter(const Param&, HoardkeepState) {
    LoadingUIPanel::instance()->showPanel(true, "Loading_SpriteAtlas");
    const std::vector<Loading> art{SpriteAtlasManager::instance()->loadAtlas({std::begin(atlases), std::end(atlases)}),
                                   loadMaskShaders()};
    const Loading all = FutureWithProgress<>::sequence(art)->flatmap(attempt([](const std::vector<bool>&) {
        UI::WidgetImageBinder::setSpriteLoader(
            [](const std::string& name) { return SpriteAtlasManager::instance()->getSprite(name); });
        LoadingUIPanel::instance()->showPanel(true, "Loading_LoadUI");
        return loadPanels();
    }));
    LoadingUIPanel::follow(all);
    all->onSuccess([this](bool) {
        LoadingUIPanel::instance()->setLoadingProgress(1);
        goToState(AudioBankLoad);
    });
}

void DevUILoadState::onExit(HoardkeepState) {
    LocalizationFontChanger::instance()->registerAll(*UIController::instance()->uiRoot());
}

void DevFmodBankLoadState::onEnter(const Param&, HoardkeepState) {
    AudioController::instance()->initialize();
    goToState(Initialization);
}

}  // namespace Kelmar::inline Hoardkeep
