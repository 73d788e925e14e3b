#pragma once

#include "rules/flow/dev_state_machine.h"
#include "rules/flow/shell_service.h"
#include "rules/flow/tower_service.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

// A screen. On entry it brings its panel, the bars around it and the tower's camera into order.
template <class A>
class UIPanelGameState : public SingletonGameFlowState<A> {
public:
    virtual MenuUIType showMenuUI() const = 0;
    virtual TorqStage::UI::UIPanelElement* myPanel() const = 0;
    virtual bool enableMainCamera() const = 0;
    virtual bool allowTutorial() const = 0;
    virtual void showPanel(const Ref<StateParam>&, HoardkeepState /*prevState*/) {
        if (auto* panel = myPanel()) panel->showPanel();
    }

    void onEnter(const Ref<StateParam>& param, HoardkeepState prevState) override {
        auto& shell = Service<IShellService>::get();
        if (!allowTutorial() && shell.tutorialActive()) return this->goToState(prevState);
        shell.showMenu(showMenuUI());
        Service<ITowerService>::get().setMainCamera(enableMainCamera());
        showPanel(param, prevState);
    }
    void onExit(HoardkeepState) override {
        if (auto* panel = myPanel()) panel->hidePanel();
    }
};

// Most of them hide the tower, and rest while a new player is led through the first steps.
template <class A, class Panel, HoardkeepState state>
class ScreenState : public UIPanelGameState<A> {
    HoardkeepState gameState() const override { return state; }
    MenuUIType showMenuUI() const override { return MenuUIType::None; }
    TorqStage::UI::UIPanelElement* myPanel() const override { return Panel::instance().get(); }
    bool enableMainCamera() const override { return false; }
    bool allowTutorial() const override { return false; }
};

// One that lies over the tower, between its bars, and leads back there.
template <class A, class Panel, HoardkeepState state>
class SheetState : public ScreenState<A, Panel, state> {
public:
    void physicalBackButton() override { this->goToState(HoardkeepState::Battle); }

private:
    MenuUIType showMenuUI() const override { return MenuUIType::TopBar | MenuUIType::BottomBar; }
    bool enableMainCamera() const override { return true; }
};

}  // namespace Kelmar::inline Hoardkeep
