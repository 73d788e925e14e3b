#pragma once

#include <boost/describe.hpp>

#include "engine/link.h"
#include "engine/routine.h"

namespace engine {

class SceneObject;
class Rect;
class Visual;
struct ComponentClass;

// A piece of behaviour on a scene object. The engine calls the `on…` functions at the moments that their names say;
// all of them are empty here, and an override doesn't call them. Derive, describe the fields that templates may set
// with BOOST_DESCRIBE_CLASS, and register the class with `Components::add`.
class Component : public Entity {
public:
    // The object it sits on, valid to the end of `onDestroyed`.
    SceneObject& object() const;

    // Off: no steps and no input events; everything else goes on.
    bool enabled() const { return enabled_; }
    void setEnabled(bool enabled);

    // Runs a routine for as long as this component lives and its object is active. The first step is taken at once.
    Routine run(Routine routine);

    std::string toString() const override;

protected:
    virtual void onCreated() {}
    virtual void onEnabled() {}
    virtual void onStarted() {}
    virtual void onFixedStep(float delta);
    virtual void onFrame(float delta);
    virtual void onGui();
    virtual void onDisabled() {}
    virtual void onDestroyed() {}
    virtual void onFocus(bool) {}
    virtual void onPause(bool) {}
    virtual void onQuit() {}
    virtual void onRectChanged() {}    // its own size
    virtual void onParentChanged() {}  // its own parent
    virtual void onAnimated() {}       // an animator wrote to its object
    // Classes with a higher number are stepped later.
    virtual int frameOrder() const { return 0; }

private:
    friend class SceneObject;
    friend class Rect;
    friend class Scene;
    friend class Loop;
    friend class Layout;
    friend class Animator;
    friend class Drawing;
    friend class TemplateCopy;
    friend class TemplateReader;

    // The empty steps note that nobody has overridden them, and are not called again.
    enum Step : unsigned char { FixedStep = 1, FrameStep = 2, GuiStep = 4 };

    virtual Rect* asRect() { return nullptr; }
    virtual Visual* asVisual() { return nullptr; }

    SceneObject* object_ = nullptr;
    const ComponentClass* class_ = nullptr;  // of those that templates made
    bool enabled_ = true;
    bool created_ = false;
    bool running_ = false;  // between onEnabled and onDisabled
    bool started_ = false;
    bool hasRoutines_ = false;
    unsigned char unused_ = 0;  // steps that are empty
    std::int64_t bornInFrame_ = 0;
    std::int64_t serial_ = 0;  // in the order of creation

    BOOST_DESCRIBE_CLASS(Component, (), (), (), (enabled_))
};

}  // namespace engine
