#pragma once

#include "engine/component.h"

namespace engine {

// Calls the components: who still waits for `onStarted`, who is stepped, and who has been destroyed and must be freed.
class Loop {
public:
    static void startWaiting();
    static void fixedSteps();
    static void frameSteps();
    static void guiSteps();
    // `onDestroyed` for what was destroyed since the last call, which is then freed.
    static void remains();
    // To every created component, active or not.
    static void tellAll(void (*tell)(Component&));
    static void focus(bool focused);
    static void pause(bool paused);
    static void quit();

private:
    friend class Component;
    friend class SceneObject;
    friend class Scene;
    friend class Engine;

    struct Steppers;
    struct State;
    static State& state();
    static void step(Steppers& steppers, unsigned char kind, void (*call)(Component&));

    static void born(Component& component);     // it exists and will be stepped
    static void enabled(Component& component);  // it waits for `onStarted`
    static void gone(std::shared_ptr<Entity> entity);
};

}  // namespace engine
