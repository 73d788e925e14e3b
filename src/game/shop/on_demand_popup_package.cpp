/*
 * Loads the art of an offer on demand. The element writes the wanted name to a property; the
 * binder watches it, loads or reuses the object of that name, and calls back once it is there,
 * which sets the element's flag.
 */
#include "game/shop/on_demand_popup_package.h"

#include "engine/scene.h"
#include "host/assets/asset_manager.h"

namespace Kelmar::inline Hoardkeep {

UIOnDemandPopupPackageElement::UIOnDemandPopupPackageElement() {
    onInput<std::string>(ExtendedBinderProperty::packageOnLoaded,
                         [this](const std::string& name) { packageLoaded_[name] = true; });
}

void UIOnDemandPopupPackageElement::setModel(const std::string& name) {
    // `try_emplace` leaves an existing entry alone, so a template that has arrived stays marked as
    // loaded when it is asked for again.
    packageLoaded_.try_emplace(name, false);
    write(ExtendedBinderProperty::packageGameObjName, name);
}

bool UIOnDemandPopupPackageElement::isPackageLoaded(const std::string& name) const {
    // False both for a name never asked for and for one still on its way.
    const auto known = packageLoaded_.find(name);
    return known != packageLoaded_.end() && known->second;
}

void WidgetOnDemandPopupPackageBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<std::string>(ExtendedBinderProperty::packageGameObjName,
                       [this](const std::string& path) { loadPanel(path); });
}

void WidgetOnDemandPopupPackageBinder::loadPanel(const std::string& path) {
    wantedPath_ = path;
    // The former art is hidden before anything else, so it doesn't stand in while the new one
    // loads. An empty path ends here, with nothing shown.
    setPanel({});
    if (path.empty()) return;
    if (const auto loaded = cacheDict_.find(path); loaded != cacheDict_.end()) return setPanel(loaded->second);
    TorqStage::AssetManager::instance()->requireAssetAsync<engine::SceneObject>(path)->onSuccess(
        [self = engine::Link(this), path](const Ref<engine::SceneObject>& art) {
            // The binder may be gone by the time the asset arrives.
            if (!self) return;
            auto& panel = self->cacheDict_[path];
            if (!panel) {  // it may have been asked for twice
                panel = engine::Scene::instantiate(engine::Link<engine::SceneObject>(art), &self->object());
                panel->setActive(false);
                self->callBack(ExtendedBinderProperty::packageOnLoaded, {path});
            }
            // If A is asked for and then B, A is still cached and reported when it arrives, but
            // stays inactive; B is shown.
            if (path == self->wantedPath_) self->setPanel(panel);
        });
}

void WidgetOnDemandPopupPackageBinder::setPanel(const engine::Link<engine::SceneObject>& panel) {
    if (currentPanel_) currentPanel_->setActive(false);
    currentPanel_ = panel;
    if (currentPanel_) currentPanel_->setActive(true);
}

}  // namespace Kelmar::inline Hoardkeep
