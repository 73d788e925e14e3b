#pragma once

#include "futures/future_with_progress.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The screen that the player sees until the tower is there.
class LoadingUIPanel final : public TorqStage::UI::UIPanel<LoadingUIPanel> {
public:
    LoadingUIPanel();

    void setLoadingProgress(float progress);
    void showPanel() override;
    // `state` is the key of the text that says what is going on; empty for none.
    void showPanel(bool withProgress, const std::string& state);
    // The bar shows how far this has come, until it is done.
    template <class T>
    static void follow(const Ref<FutureWithProgress<T>>& loading) {
        FutureWithProgress<>::reportProgressPerFrame(
            loading, Procedure<float>([](float progress) { instance()->setLoadingProgress(progress); }));
    }

private:
    TorqStage::UI::Part<TorqStage::UI::SpriteElement> loadingBar_{*this, "loadingBar"};
};

class UILoader {
public:
    // The interface's root and the loading screen, which lie beside the game.
    static Ref<FutureWithProgress<bool>> loadLocalUIs();
};

}  // namespace Kelmar::inline Hoardkeep
