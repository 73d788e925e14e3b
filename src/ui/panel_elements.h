#pragma once

#include "ui/display_elements.h"

namespace TorqStage::UI {

// The model of a whole screen. Starts hidden.
class UIPanelElement : public Element {
public:
    UIPanelElement() { write(BinderProperty::enabledProperty, false); }
    void setEnabled(bool enabled);
    virtual void showPanel() { setEnabled(true); }
    virtual void hidePanel() { setEnabled(false); }

    Procedure<bool> onEnable;  // told after each change
};

// A panel that lies over others: shown it is on top of the popup stack, hidden it leaves the stack wherever it was.
class PopupPanelElement : public UIPanelElement {
public:
    ~PopupPanelElement() override;
    virtual bool blockBackButton() const { return false; }  // the back key does not close it
    virtual void cleanUp() = 0;                             // its own state, before it is hidden
    void showPanel() override;
    void hidePanel() override;
    void cleanUpAndHide() {
        cleanUp();
        hidePanel();
    }
};

// Panels that play the tween "show_panel" when they open.
class AnimatedUIPanelElement : public UIPanelElement {
public:
    static constexpr char SHOW_PANEL_TWEEN[] = "show_panel";
    AnimatedUIPanelElement() { attach(tween); }
    void showPanel() override {
        UIPanelElement::showPanel();
        tween.startTween(SHOW_PANEL_TWEEN);
    }
    TweenElement tween;
};

class AnimatedPopupUIPanelElement : public PopupPanelElement {
public:
    AnimatedPopupUIPanelElement() { attach(tween); }
    void showPanel() override {
        PopupPanelElement::showPanel();
        tween.startTween(AnimatedUIPanelElement::SHOW_PANEL_TWEEN);
    }
    TweenElement tween;
};

}  // namespace TorqStage::UI
