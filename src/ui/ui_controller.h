#pragma once

#include "core/process_wide.h"
#include "futures/future_with_progress.h"
#include "ui/panel_elements.h"
#include "ui/scope.h"

namespace TorqStage {
class ResourceLoader;
}

namespace TorqStage::UI {

// Owns the interface's scene objects: loads panels below one root, brings models and panels together by name, and keeps
// the stack of open popups.
class UIController : public Object {
public:
    using Panel = Ref<FutureWithProgress<engine::Link<engine::SceneObject>>>;
    static const Ref<UIController>& instance() { return singleton<UIController>(); }

    // From the built-in resources; the root survives scene loads.
    void loadRoot(const std::string& path);
    Panel loadLocalPanel(const std::string& path);
    Panel loadPanel(const std::string& path);                                // through the asset manager
    Panel loadBundlePanel(const std::string& name, ResourceLoader& loader);  // from a server's bundles

    // Called by a panel's root scope; the first one of a name gets the models.
    void claimPanelNamespace(const std::string& name, const engine::Link<TorqUIPanel>& panel);
    // Binds a model to the panel of that name, as soon as there is one.
    void attachUI(const std::string& name, const Element& model);

    const engine::Link<engine::SceneObject>& uiRoot() const { return uiRoot_; }
    // The open popups, the last one on top.
    std::vector<PopupPanelElement*> popupUIStack;
    // Answers the back key: closes the popup on top, unless that one forbids it. False when none is open.
    bool back();
    void forceCleanUpPopups();

private:
    Promise<engine::Link<TorqUIPanel>>& promiseOf(const std::string& name) { return panelPromises_[name]; }
    Panel place(const Ref<FutureWithProgress<Ref<engine::SceneObject>>>& loading);

    std::map<std::string, Promise<engine::Link<TorqUIPanel>>> panelPromises_;
    engine::Link<engine::SceneObject> uiRoot_;
};

}  // namespace TorqStage::UI
