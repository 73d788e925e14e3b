#pragma once

#include "core/log_util.h"
#include "core/service.h"
#include "ui/scope.h"

namespace TorqStage::UI {

// The base of all binders: a component on a widget that watches named properties of the nearest scope above it and
// shows them. It begins when its object is first shown.
class WidgetBinder : public engine::Component {
public:
    engine::Link<ComponentScope> findScope();
    void showSceneObject() { changeSceneObjectEnabled(true); }
    void hideSceneObject() { changeSceneObjectEnabled(false); }
    void disableSceneObject() { hideSceneObject(); }
    void resetMonitorProperties() {
        unmonitorAllProperties();
        monitorProperties();
    }
    // For objects that move to another scope: ends all watches now, and begins them anew at `restart`.
    void markRestart();
    virtual void restart();

protected:
    void onStarted() override;
    void onDestroyed() override { unmonitorAllProperties(); }

    // Watches "enable". Overrides call this first, then watch their own properties.
    virtual void monitorProperties();
    virtual void unmonitorAllProperties() { watches_.clear(); }
    virtual void changeSceneObjectEnabled(bool enabled);
    // What a binder changes is on its own object, unless the template names another.
    template <class T>
    void findControl(engine::Link<T>& control) {
        if (!control) control = object().get<T>();
    }

    void monitorProperty(const std::string& propertyName, Watcher watcher);
    // The same for a value that must be a T. The name is one of the constants, which stay where they are.
    template <class T, class F>
    void watch(const char* propertyName, F show) {
        monitorProperty(propertyName, [this, propertyName, show = std::move(show)](const Value& value) mutable {
            if (!value.template is<T>() && !value.empty()) throwWrongKind(propertyName, value, typeName<T>());
            show(value.template get<T>());
        });
    }
    // Calls the model back, if it wants to know. The binder and the callback outlive the call.
    void callBack(const std::string& key, const Arguments& arguments = {});

    engine::Link<ComponentScope> myScope_;
    bool canSetActive_ = true;  // "enable" shows and hides the object
    bool shouldRestart_ = false;

private:
    [[noreturn]] void throwWrongKind(const std::string& key, const Value& value, const std::string& wanted) const;

    std::vector<Ref<Registration>> watches_;

    BOOST_DESCRIBE_CLASS(WidgetBinder, (engine::Component), (), (myScope_, canSetActive_), ())
};

class IAudioManager : public Object {
public:
    virtual void playOneShot(const std::string& eventId) = 0;
};

// Plays the sounds that binders name, as soon as somebody is there who can.
class WidgetAudioManager {
public:
    static void setAudioManager(Ref<IAudioManager> manager);
    static void playOneShot(const std::string& eventId);
};

class WidgetUtils {
public:
    static std::string wrapWithColor(const Value& text, Colour colour) {
        return "<color=" + Colour{colour.r, colour.g, colour.b, 1}.toString() + ">" + text.toString() + "</color>";
    }
};

}  // namespace TorqStage::UI
