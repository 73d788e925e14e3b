#pragma once

#include <vector>

#include "engine/graphic.h"
#include "engine/motion.h"

namespace engine {

// Many small sprites that fly off and fade. They start anew whenever the object is activated.
class Particles final : public Graphic, private Moving {
public:
    SmartEvent<> stopped{this};  // the last one has gone
    bool flying() const { return flying_; }
    Colour colourMax() const { return colourMax_; }  // colours lie between two
    void setColourMax(Colour colour) { colourMax_ = colour; }

private:
    struct Particle {
        Vector2 place, speed;
        float age, life;
        Colour colour;
        float angle, spin;  // in degrees, and that a second
    };
    void onEnabled() override;
    void onDisabled() override { particles_.clear(); }
    void move(float delta) override;
    void draw(Painter& painter, float alpha) override;
    void add();

    Ref<Sprite> sprite_;
    int count_ = 0;   // at once
    float rate_ = 0;  // and so many a second
    float duration_ = 1;
    bool loop_ = false;
    float life_ = 1, speed_ = 300, direction_ = 90, spread_ = 360, gravity_ = 0;
    float grow_ = 0;  // how much larger at its end; -1 shrinks to nothing
    float spin_ = 0;  // the fastest, in degrees a second; 0 keeps all of them upright
    Colour colourMin_, colourMax_;
    std::vector<Particle> particles_;
    float time_ = 0, owed_ = 0;
    bool flying_ = false;

    BOOST_DESCRIBE_CLASS(Particles, (Graphic), (), (),
                         (sprite_, count_, rate_, duration_, loop_, life_, speed_, direction_, spread_, gravity_, grow_,
                          spin_, colourMin_, colourMax_))
};

}  // namespace engine
