#include "ui/ui_controller.h"

#include "engine/log.h"
#include "engine/scene.h"
#include "host/assets/asset_manager.h"
#include "host/assets/resource_loader.h"

namespace TorqStage::UI {

void UIController::loadRoot(const std::string& path) {
    const auto root = LocalResourceLoader::loadTemplate(path);
    if (!root) throw ArgumentError("There is no interface root " + path);
    uiRoot_ = engine::Scene::instantiate(engine::Link<engine::SceneObject>(root));
    engine::Scene::keep(uiRoot_);
}

UIController::Panel UIController::place(const Ref<FutureWithProgress<Ref<engine::SceneObject>>>& loading) {
    loading->onFailure([](const Exception& error) { engine::Log::exception(error); });
    return loading->flatmap(attempt([this](const Ref<engine::SceneObject>& panel) {
        if (!panel) throw ArgumentError("The panel's template does not exist");
        return engine::Scene::instantiate(engine::Link<engine::SceneObject>(panel), uiRoot_);
    }));
}

UIController::Panel UIController::loadLocalPanel(const std::string& path) {
    constexpr char missing[] = "UI Root has not been loaded yet";
    if (uiRoot_) return place(LocalResourceLoader::loadTemplateAsync(path));
    engine::Log::error(missing);
    return FutureWithProgress<>::failure<engine::Link<engine::SceneObject>>(missing);
}

UIController::Panel UIController::loadPanel(const std::string& path) {
    if (!uiRoot_) return loadLocalPanel(path);
    engine::Log::info("Loading UI: " + path);
    return place(AssetManager::instance()->requireAssetAsync<engine::SceneObject>(path));
}

UIController::Panel UIController::loadBundlePanel(const std::string& name, ResourceLoader& loader) {
    if (!uiRoot_) return loadLocalPanel(name);
    engine::Log::info("Loading UI: " + name);
    const PromiseWithProgress<Ref<engine::SceneObject>> panel;
    panel.completeWithFuture(loader.loadAssetAsync<engine::SceneObject>(name));
    return place(panel.futureWithProgress());
}

void UIController::claimPanelNamespace(const std::string& name, const engine::Link<TorqUIPanel>& panel) {
    const auto& promise = promiseOf(name);
    if (promise.isCompleted())
        return engine::Log::error("Panel Namespace duplicated: " + name + "," + panel->object().name());
    promise.resolve(panel);
}

void UIController::attachUI(const std::string& name, const Element& model) {
    promiseOf(name).future()->onSuccess([map = model.map()](const engine::Link<TorqUIPanel>& panel) {
        if (panel) panel->setProperty(Ref<PropertySource>(map));
    });
}

bool UIController::back() {
    if (popupUIStack.empty()) return false;
    if (!popupUIStack.back()->blockBackButton()) popupUIStack.back()->cleanUpAndHide();
    return true;
}

void UIController::forceCleanUpPopups() {
    const auto open = popupUIStack;  // what is asked in answer to a closed one stays
    for (auto popup = open.rbegin(); popup != open.rend(); ++popup)
        if (std::find(popupUIStack.begin(), popupUIStack.end(), *popup) != popupUIStack.end())
            (*popup)->cleanUpAndHide();
}

}  // namespace TorqStage::UI
