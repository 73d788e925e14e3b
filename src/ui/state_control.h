#pragma once

#include "ui/control_elements.h"

namespace TorqStage::UI {

enum class ActiveInactiveState { active, inactive };
BOOST_DESCRIBE_ENUM(ActiveInactiveState, active, inactive)
template <class T>
ActiveInactiveState activeIf(const T& condition) {
    return condition ? ActiveInactiveState::active : ActiveInactiveState::inactive;
}

// An element whose look is chosen by a state: its name is published as "state", and stateful binders show it. Every
// assignment is announced.
template <class T>
class StateControl : public UIElement {
public:
    StateControl() = default;
    explicit StateControl(T state) { setCurrentState(std::move(state)); }

    const T& currentState() const { return currentState_; }
    void setCurrentState(T state) {
        currentState_ = state;
        write(BinderProperty::stateProperty, toText(state));
        onChangeStateEvent.fire(state);  // the same to everybody, also when a listener sets the next one
        onChangeState(state);
    }
    SmartEvent<T> onChangeStateEvent{this};

protected:
    virtual void onChangeState(const T&) {}

private:
    T currentState_{};
};

// A button that is drawn by state.
template <class T>
class StateButtonElement : public ButtonElement {
public:
    const T& currentState() const { return currentState_; }
    void setCurrentState(T state) {
        currentState_ = std::move(state);
        write(BinderProperty::stateProperty, toText(currentState_));
    }

private:
    T currentState_{};
};

// A button that can be pressed exactly while it looks as if it could.
class ActiveButton : public StateButtonElement<ActiveInactiveState> {
public:
    void setActive(bool active) {
        setCurrentState(activeIf(active));
        setInteractable(active);
    }
    bool active() const { return currentState() == ActiveInactiveState::active; }
};

}  // namespace TorqStage::UI
