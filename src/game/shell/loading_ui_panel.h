#pragma once

#include "futures/future_with_progress.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The screen that the player sees until the tower is there.
class LoadingUIPanel final : public TorqStage::UI::UIPanelElement {
public:
    LoadingUIPanel();
    static const Ref<LoadingUIPanel>& instance();

    void setLoadingProgress(float progress);
    using UIPanelElement::showPanel;
    // `state` is the key of the text that says what is going on; empty for none.
    void showPanel(bool withProgress, const std::string& state);

private:
    TorqStage::UI::SpriteElement loadingBar_;
};

class UILoader {
public:
    // The interface's root and the loading screen, which lie beside the game.
    static Ref<FutureWithProgress<bool>> loadLocalUIs();
};

}  // namespace Kelmar::inline Hoardkeep
