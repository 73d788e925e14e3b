#pragma once

#include <string>
#include <vector>

#include "core/vectors.h"
#include "engine/components.h"

namespace engine {

enum class Key {
    None,
    Escape,
    Return,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Tab,
    Space,
    F1,
    F2,
    F3,
    F4
};

struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };
    int finger = 0;
    Vector2 place;  // in pixels
    Phase phase = Phase::Began;
};

// The player's hands as they are in this frame. Escape is the back key; the mouse stands in for one finger.
class Input {
public:
    static Vector2 pointer();
    static bool pointerDown();  // came down in this frame
    static bool pointerHeld();
    static const std::vector<Touch>& touches();
    static bool keyDown(Key key);
    static bool keyHeld(Key key);
    static bool anyHeld();  // keys, buttons, fingers
    // "Submit" is Return, "Cancel" is Escape.
    static bool buttonDown(std::string_view button);
    static bool buttonHeld(std::string_view button);

    // What the window or a script reports; it takes effect in the next frame's first phase.
    struct Event {
        enum class Kind { Move, Down, Up, Wheel, KeyDown, KeyUp, Typed };
        Kind kind;
        Vector2 place;  // the wheel's turn for `Wheel`
        int finger = 0;
        Key key = Key::None;
        std::string text{};
        int button = 0;  // 0 is left, 1 right, 2 the middle one
    };
    static void push(Event event);

private:
    friend class Engine;
    static void beginFrame();
};

// What a pointer does to one object. It may be kept.
struct PointerEvent : Object {
    int button = 0;  // 0 is left, 1 right, 2 the middle one
    Vector2 position;
    Vector2 delta;
    int clicks = 1;
    bool clickable = true;  // a long press clears it
};

// Derive a component from these to be told. The event goes to the nearest object upwards from what was hit that has an
// enabled handler for it, and there to all of them.
struct HoverHandler {
    virtual ~HoverHandler() = default;
    virtual void onEnter(PointerEvent&) {}
    virtual void onExit(PointerEvent&) {}
};
struct PressHandler {
    virtual ~PressHandler() = default;
    virtual void onDown(PointerEvent&) {}
    virtual void onUp(PointerEvent&) {}
    virtual void onClick(PointerEvent&) {}
};
struct DragHandler {
    virtual ~DragHandler() = default;
    virtual void onDragPrepare(PointerEvent&) {}
    virtual void onDragBegin(PointerEvent&) {}
    virtual void onDrag(PointerEvent&) {}
    virtual void onDragEnd(PointerEvent&) {}
};
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual void onWheel(Vector2 turn) = 0;
};
// Only the selected object is told.
struct SelectHandler {
    virtual ~SelectHandler() = default;
    virtual void onSelect() {}
    virtual void onDeselect() {}
    virtual void onSubmit() {}
    virtual void onCancel() {}
};
struct TypeHandler {
    virtual ~TypeHandler() = default;
    virtual void onTyped(const std::string& text) = 0;
    virtual void onKey(Key key) = 0;
};

// Turns the pointer and the keys into events of objects. Sits on the UI's root.
class EventSystem final : public Component {
public:
    static Link<EventSystem> current();

    Link<SceneObject> selected() const { return selected_; }
    void select(const Link<SceneObject>& object);
    // The object below a pixel: widgets first, then the scene's colliders.
    static Link<SceneObject> hit(Vector2 pixel);
    // Who is told of a press on an object: it, or the nearest one above.
    static Link<SceneObject> takerOf(const Link<SceneObject>& object);

private:
    friend class Input;
    void onCreated() override;

    void handle(const Input::Event& event);
    void press(Vector2 place, int button);
    void move(Vector2 place);
    void release(Vector2 place, int button);
    void hover(const Link<SceneObject>& hit);

    Link<SceneObject> selected_;
    bool selecting_ = false;
    std::vector<Link<SceneObject>> hovered_;
    Link<SceneObject> pressed_, dragged_, lastClicked_;
    bool held_ = false, dragging_ = false;
    Vector2 start_, lastClickPlace_;
    double lastClickAt_ = -10;
    int clicks_ = 0;
    Ref<PointerEvent> event_;

    BOOST_DESCRIBE_CLASS(EventSystem, (Component), (), (), ())
};

// Where the pointer finds an object of the scene, in the object's own space.
class BoxCollider final : public Component {
public:
    bool contains(Vector3 world) const;
    Vector2 size() const { return size_; }
    void setSize(Vector2 size) { size_ = size; }
    void setOffset(Vector2 offset) { offset_ = offset; }

private:
    void onCreated() override;
    void onDestroyed() override;

    Vector2 offset_, size_{1, 1};

    BOOST_DESCRIBE_CLASS(BoxCollider, (Component), (), (), (offset_, size_))
};

}  // namespace engine
