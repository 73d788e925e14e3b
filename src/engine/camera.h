#pragma once

#include "engine/components.h"

namespace engine {

// Shows the scene in the whole window, without perspective.
class Camera final : public Component {
public:
    float size() const { return size_; }  // half the height, in world units
    void setSize(float size) { size_ = size; }
    float aspect() const;                   // width ÷ height
    float depth() const { return depth_; }  // the lowest draws first
    void setDepth(float depth) { depth_ = depth; }

    Vector3 toScreen(Vector3 world) const { return pixels() * world; }
    Vector3 toWorld(Vector3 pixel) const { return pixels().inverse() * pixel; }
    Vector3 toViewport(Vector3 world) const;  // 0 to 1
    Transform pixels() const;

    // Those that draw, the lowest first.
    static std::vector<Link<Camera>> all();

private:
    void onCreated() override;
    void onDestroyed() override;

    float size_ = 9.6f, depth_ = 0;

    BOOST_DESCRIBE_CLASS(Camera, (Component), (), (), (size_, depth_))
};

}  // namespace engine
