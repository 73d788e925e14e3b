#pragma once

#include <optional>
#include <set>

#include "engine/graphic.h"
#include "ui/widget_binder.h"

namespace TorqStage::UI {

// The names that an entry of a template serves: "Locked, Blocked".
std::set<std::string> stateNames(std::string_view list);

// The entries of a template as a table of states.
template <class V, class Entry>
auto dictOf(const std::vector<Entry>& entries, V Entry::*value) {
    std::vector<std::pair<std::set<std::string>, V>> dict;
    for (const Entry& entry : entries) dict.emplace_back(stateNames(entry.stateName), entry.*value);
    return dict;
}

// The base of binders that choose a look by the text of "state". V is what an entry gives.
template <class V>
class WidgetStatefulBase : public WidgetBinder {
public:
    using StateDict = std::vector<std::pair<std::set<std::string>, V>>;

    Procedure<> onStateChange;  // after every applied state

protected:
    void onCreated() override { stateDict_ = generateStateDict(); }
    void monitorProperties() override {
        WidgetBinder::monitorProperties();
        monitorProperty(BinderProperty::stateProperty, [this](const Value& value) {
            currentState_ = value.toString();
            doChangeState(*currentState_);
            if (onStateChange) onStateChange();
        });
    }
    virtual StateDict generateStateDict() = 0;
    virtual void doChangeState(const std::string& state) = 0;

    const StateDict& getStateDict() const { return stateDict_; }
    // The first entry that serves the state, or none.
    const V* find(const std::string& state) const {
        for (const auto& [names, value] : stateDict_)
            if (names.contains(state)) return &value;
        return nullptr;
    }
    bool hasState() const { return currentState_.has_value(); }  // not before the first one is told
    const std::string& currentState() const { return *currentState_; }

private:
    StateDict stateDict_;
    std::optional<std::string> currentState_;
};

// Shows the children whose names list the state, and hides the others.
class WidgetStatefulBinder final : public WidgetStatefulBase<engine::Link<engine::SceneObject>> {
    StateDict generateStateDict() override;
    void doChangeState(const std::string& state) override;
    BOOST_DESCRIBE_CLASS(WidgetStatefulBinder, (WidgetBinder), (), (), ())
};

struct ColorState {
    std::string stateName;
    Colour color;
};
BOOST_DESCRIBE_STRUCT(ColorState, (), (stateName, color))
struct SpriteState {
    std::string stateName;
    Ref<engine::Sprite> sprite;
};
BOOST_DESCRIBE_STRUCT(SpriteState, (), (stateName, sprite))
struct MaterialState {
    std::string stateName;
    Ref<engine::Material> material;
};
BOOST_DESCRIBE_STRUCT(MaterialState, (), (stateName, material))

class WidgetStatefulColorBinder final : public WidgetStatefulBase<Colour> {
    void onCreated() override { WidgetStatefulBase::onCreated(), findControl(myImage_); }
    StateDict generateStateDict() override { return dictOf(colors_, &ColorState::color); }
    void doChangeState(const std::string& state) override;

    engine::Link<engine::Graphic> myImage_;
    std::vector<ColorState> colors_;
    BOOST_DESCRIBE_CLASS(WidgetStatefulColorBinder, (WidgetBinder), (), (), (myImage_, colors_))
};

class WidgetStatefulImageBinder final : public WidgetStatefulBase<Ref<engine::Sprite>> {
    void onCreated() override { WidgetStatefulBase::onCreated(), findControl(myImage_); }
    StateDict generateStateDict() override { return dictOf(sprites_, &SpriteState::sprite); }
    void doChangeState(const std::string& state) override;

    engine::Link<engine::Image> myImage_;
    std::vector<SpriteState> sprites_;
    BOOST_DESCRIBE_CLASS(WidgetStatefulImageBinder, (WidgetBinder), (), (), (myImage_, sprites_))
};

class WidgetStatefulImageMaterialBinder final : public WidgetStatefulBase<Ref<engine::Material>> {
    void onCreated() override { WidgetStatefulBase::onCreated(), findControl(myImage_); }
    StateDict generateStateDict() override { return dictOf(materials_, &MaterialState::material); }
    void doChangeState(const std::string& state) override;

    engine::Link<engine::Graphic> myImage_;
    std::vector<MaterialState> materials_;
    BOOST_DESCRIBE_CLASS(WidgetStatefulImageMaterialBinder, (WidgetBinder), (), (), (myImage_, materials_))
};

}  // namespace TorqStage::UI
