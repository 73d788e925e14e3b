#pragma once

#include "core/scheduling/scheduler.h"
#include "game/shell/character_ui_spine.h"
#include "ui/widget_binder.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// The model of a character on a screen.
class UISpineModelElement : public UIElement {
public:
    void setModel(const std::string& modelPath) { write(ExtendedBinderProperty::spineModelName, modelPath); }
    void clearModel() { setModel(""); }
    void setSkin(const std::string& skin) { write(ExtendedBinderProperty::spineSkinName, skin); }
    void playAnimation(const std::string& name, bool loop) {
        write(loop ? BinderProperty::animationStateProperty : ExtendedBinderProperty::setUnloopAnimationState, name);
    }
    void setAnimationEndCallBack(Procedure<std::string> action) {
        onInput(BinderProperty::animationEndCallbackProperty, std::move(action));
    }
};

// The animation and speed of a figure that belongs to its template.
class SkeleAnimationElement : public UIElement {
public:
    void setAnimation(const std::string& name) { write(ExtendedBinderProperty::skeletonAnimation, name); }
    void setTimeScale(float speed) { write(ExtendedBinderProperty::timeScale, speed); }
};

// Shows one pooled model, chosen by name. What is asked for while it loads is done when it is there.
class UISpineModelBinder final : public WidgetBinder {
    void monitorProperties() override;
    void onDestroyed() override;
    void showModel(const std::string& name);
    void playAnimation(const std::string& name, bool loop);
    void playCached();
    void dress();

    engine::Link<CharacterUISpineController> currentModel_;
    std::string currentModelName_, wantedModelName_;
    std::string cacheAnimation_;
    bool cacheLoop_ = true;
    Colour colour_;  // over the model's own: a dark one makes a shadow of it
    BOOST_DESCRIBE_CLASS(UISpineModelBinder, (WidgetBinder), (), (), (colour_))
};

// Shows one fixed pooled model for as long as it is active.
class StaticUISpine final : public engine::Component {
public:
    const std::string& spineID() const { return spineID_; }
    void release();

private:
    void onEnabled() override;
    void onDisabled() override;
    void onDestroyed() override;
    void show();

    std::string spineID_, spineSkin_, animation_;
    bool flipX_ = false;
    engine::Link<CharacterUISpineController> currentModel_;
    TaskCancelAction cancelRelease_;
    BOOST_DESCRIBE_CLASS(StaticUISpine, (engine::Component), (), (), (spineID_, spineSkin_, animation_, flipX_))
};

// Gives the fixed models below it back when it is told to.
class WidgetSpineTriggerBinder final : public WidgetBinder {
    void monitorProperties() override;
    BOOST_DESCRIBE_CLASS(WidgetSpineTriggerBinder, (WidgetBinder), (), (), ())
};

class WidgetSkeletonGraphicBinder final : public WidgetBinder {
    void monitorProperties() override;

    std::string currentAnimation_;
    BOOST_DESCRIBE_CLASS(WidgetSkeletonGraphicBinder, (WidgetBinder), (), (), ())
};

// Animates the figure below it in the scene. A model's name is the path of the figure's file here.
class SpineSkeletonModelBinder final : public WidgetBinder {
    void onCreated() override;
    void monitorProperties() override;

    engine::Link<engine::Figure> model_;
    std::string modelPath_;
    Ref<Registration> completed_;
    BOOST_DESCRIBE_CLASS(SpineSkeletonModelBinder, (WidgetBinder), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
