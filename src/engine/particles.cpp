#include "engine/particles.h"

#include <cmath>
#include <numbers>

#include "core/random.h"

namespace engine {

void Particles::onEnabled() {
    particles_.clear();
    time_ = owed_ = 0;
    flying_ = true;
    for (int i = 0; i < count_; ++i) add();
    startMoving(*this);
}

void Particles::add() {
    static Random random("particles");
    const float angle = (direction_ + random.between(-spread_ / 2, spread_ / 2)) * std::numbers::pi_v<float> / 180;
    const float speed = speed_ * random.between(0.6f, 1.0f);
    particles_.push_back({{},
                          {std::cos(angle) * speed, std::sin(angle) * speed},
                          0,
                          life_ * random.between(0.7f, 1.0f),
                          lerp(colourMin_, colourMax_, random.fraction()),
                          spin_ != 0 ? random.between(0.0f, 360.0f) : 0,
                          spin_ * random.between(-1.0f, 1.0f)});
}

void Particles::move(float delta) {
    if (!flying_) return;
    time_ += delta;
    if (loop_ || time_ < duration_)
        for (owed_ += rate_ * delta; owed_ >= 1; owed_ -= 1) add();
    for (Particle& each : particles_) {
        each.age += delta;
        each.speed.y -= gravity_ * delta;
        each.place += each.speed * delta;
        each.angle += each.spin * delta;
    }
    std::erase_if(particles_, [](const Particle& each) { return each.age >= each.life; });
    if (!particles_.empty() || loop_ || time_ < duration_) return;
    flying_ = false;
    particles_.shrink_to_fit();
    stopped.fire();
}

void Particles::draw(Painter& painter, float alpha) {
    if (!sprite_ || !sprite_->texture) return;
    const Transform space = painter.space();
    for (const Particle& each : particles_) {
        const float part = each.age / each.life;
        const Vector2 size = sprite_->size * std::max(0.0f, 1 + grow_ * part);
        Painter::Paint paint = this->paint(alpha * std::min(1.0f, (1 - part) * 3));
        paint.colour = paint.colour * each.colour;
        const Quaternion turned = Quaternion::fromAngles({0, 0, each.angle});
        painter.setPlainSpace(space * Transform::of({each.place.x, each.place.y, 0}, turned, {1, 1, 1}));
        painter.sprite(*sprite_, {-size.x / 2, -size.y / 2, size.x, size.y}, paint);
    }
    painter.setPlainSpace(space);
}

}  // namespace engine
