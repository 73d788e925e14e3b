/*
 * Drives the loading screen, with its bar, state text and version, and loads it together with the
 * interface's root. The one-argument-free showPanel puts the screen in front; the other sets bar
 * and text first and then calls it.
 */
#include "game/shell/loading_ui_panel.h"

#include "core/localized_exception.h"
#include "core/process_wide.h"
#include "engine/device.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {

using TorqStage::UI::UIController;

LoadingUIPanel::LoadingUIPanel() {
    setLoadingProgress(0);
    write("state", "");
    write("version", engine::Device::current().appVersion);
}

void LoadingUIPanel::setLoadingProgress(float progress) {
    // One number feeds both: 0.5 fills half of the bar and is written as a percentage.
    loadingBar_.setFill(progress);
    loadingBar_.write("progress", Value(progress).toString("P2"));
}

void LoadingUIPanel::showPanel() {
    bringToFront();
    UIPanelElement::showPanel();
}

void LoadingUIPanel::showPanel(bool withProgress, const std::string& state) {
    loadingBar_.setEnabled(withProgress);
    write("state", state.empty() ? "" : LocalizationKey(state).localized());
    showPanel();
}

Ref<FutureWithProgress<bool>> UILoader::loadLocalUIs() {
    const auto& ui = UIController::instance();
    // The root is loaded before the panel that belongs to the interface.
    ui->loadRoot("LocalUI/UIRoot");
    const auto panel = ui->loadLocalPanel("LocalUI/LoadingUI");
    ui->attachUI("LoadingUI", *LoadingUIPanel::instance());
    // Callers learn only that the panel has loaded, so its object is turned into a plain true.
    return panel->map([](const engine::Link<engine::SceneObject>&) { return true; });
}

}  // namespace Kelmar::inline Hoardkeep
