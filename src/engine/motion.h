#pragma once

#include "engine/components.h"

namespace engine {

// Something that moves on its own, after all steps of a frame: animators, figures, particles.
class Moving {
public:
    virtual ~Moving() = default;
    virtual void move(float delta) = 0;

protected:
    // To be called from onEnabled; it ends by itself when the component is switched off.
    void startMoving(Component& self);

private:
    friend class Motion;
    bool moving_ = false;
};

// Moves all of them, once a frame.
class Motion {
private:
    friend class Engine;
    friend class Moving;
    static void step(float delta);
};

}  // namespace engine
