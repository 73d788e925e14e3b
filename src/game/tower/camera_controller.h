#pragma once

#include "engine/camera.h"
#include "engine/input.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

enum class Direction { Downward = -1, None = 0, Upward = 1 };

// Moves the tower's camera between the yard and the lowest open floor: the player drags the tower or turns the wheel,
// it glides on for a while, and two arrows of the menu send it to either end. It sits on the tower's root, where every
// drag and turn over the tower arrives, and moves only while the tower is the screen on top.
class CameraController final : public engine::Component, public engine::DragHandler, public engine::WheelHandler {
public:
    static const engine::Link<CameraController>& instance();
    const engine::Link<engine::Camera>& cam() const { return cam_; }

    void setUpCamera();  // for a world that has just been built
    void setCameraToDestination(Direction direction);
    // The way there takes a moment, and nobody can drag meanwhile.
    void goToTop() { travel(Direction::Upward); }
    void goToBottom() { travel(Direction::Downward); }
    void tryToGoDown() {
        if (!blockCameraMovement()) goToBottom();
    }

private:
    void onCreated() override;
    void onFrame(float delta) override;
    void onDragPrepare(engine::PointerEvent& event) override;
    void onWheel(Vector2 turn) override;

    bool blockCameraMovement() const { return direction_ != Direction::None; }
    void travel(Direction direction);
    void arrowButtonMovement();
    void drag(Vector2 pointer);
    void glide(float delta);
    void updateArrowButtons();
    void fadeRoundButtons(float delta);
    void showArrows(bool up, bool down);

    float y() const { return cam_->object().position().y; }
    void setY(float y);
    float topDestination() const { return topOffsetY_ - cam_->size(); }
    float bottomDestination() const;
    float lowest() const;  // that a drag reaches
    float placeFor(int floor) const;

    engine::Link<engine::Camera> cam_;
    float topOffsetY_ = 9;         // the view's upper edge at the top
    float bottomOffsetY_ = 4.36f;  // the lower edge at the bottom, below the lowest open floor
    float footOffsetY_ = 4.36f;    // the same once all floors are open, below the last but one
    float dragDec_ = 3, weight_ = 0.4f;
    float size_ = 0;                         // of the view in the last frame
    float dragSpeed_ = 0;                    // units a frame
    Direction direction_ = Direction::None;  // of the way that an arrow has begun
    bool held_ = false;                      // by a pointer that came down on the tower
    Vector2 dragOrigin_;
    std::pair<bool, bool> arrows_;  // that the menu shows: up and down
    float shownAt_ = 0, buttonsAlpha_ = 1;

    BOOST_DESCRIBE_CLASS(CameraController, (engine::Component), (), (),
                         (cam_, topOffsetY_, bottomOffsetY_, footOffsetY_, dragDec_, weight_))
};

// How far the view moves while a finger goes from one pixel to another.
float dragWay(const engine::Camera& camera, Vector2 from, Vector2 to);

// Shows the whole width of the tower in a narrow window and its whole height in a wide one, also while it is resized.
class CameraResizer final : public engine::Component {
    void onStarted() override { fit(); }
    void onFrame(float) override { fit(); }
    void fit();

    float defaultAspect_ = 0.5625f, defaultOrthoSize_ = 8.55f;
    BOOST_DESCRIBE_CLASS(CameraResizer, (engine::Component), (), (), (defaultAspect_, defaultOrthoSize_))
};

}  // namespace Kelmar::inline Hoardkeep
