#pragma once

#include "engine/widgets.h"
#include "ui/widget_binder.h"

// Small components that make controls feel alive. They know nothing of models.
namespace TorqStage::UI {

// A picture that marks a control, perhaps shared by several: it is shown on the one that holds the selection.
class Highlight : public engine::Component, public engine::SelectHandler {
public:
    const engine::Link<engine::SceneObject>& graphic() const { return graphic_; }

protected:
    void onEnabled() override;
    void onStarted() override { showAgain(); }
    void onRectChanged() override { showAgain(); }
    void onParentChanged() override { showAgain(); }
    void onAnimated() override { showAgain(); }
    void onFrame(float delta) override;

    virtual engine::Link<engine::SceneObject> graphicOf(engine::SceneObject& selected) const = 0;  // that it shares
    void show();
    void hide();
    bool isSelected() const;

    bool selected_ = false;

private:
    void showGraphic();
    void showAgain();  // where the control is now, without a sound
    void place();

    engine::Link<engine::SceneObject> graphic_;
    bool relocate_ = false;  // moves to this object and stays there
    std::string onSelectSoundEvent_;
    Vector3 lastPosition_;

    BOOST_DESCRIBE_CLASS(Highlight, (engine::Component), (), (), (graphic_, relocate_, onSelectSoundEvent_))
};

// Follows the pointer, and the selection too unless told otherwise.
class HoverGraphic final : public Highlight, public engine::HoverHandler {
    void onDisabled() override;
    void onSelect() override;
    void onDeselect() override;
    void onEnter(engine::PointerEvent&) override { show(); }
    void onExit(engine::PointerEvent&) override;
    engine::Link<engine::SceneObject> graphicOf(engine::SceneObject& selected) const override;

    bool handleSelect_ = true;
    BOOST_DESCRIBE_CLASS(HoverGraphic, (Highlight), (), (), (handleSelect_))
};

class SelectedGraphic final : public Highlight {
    void onDisabled() override;
    void onSelect() override;
    void onDeselect() override;
    engine::Link<engine::SceneObject> graphicOf(engine::SceneObject& selected) const override;

    bool dontDisableOnDeselect_ = false;
    BOOST_DESCRIBE_CLASS(SelectedGraphic, (Highlight), (), (), (dontDisableOnDeselect_))
};

class ScrollViewDeselectOnDrag final : public engine::Component, public engine::DragHandler {
    void onDragBegin(engine::PointerEvent&) override;
    BOOST_DESCRIBE_CLASS(ScrollViewDeselectOnDrag, (engine::Component), (), (), ())
};

// Hands the drags of an inner scroll view on to the outer one.
class ScrollViewMergeWithParentScrollView final : public engine::Component, public engine::DragHandler {
    void onDragPrepare(engine::PointerEvent& event) override;
    void onDragBegin(engine::PointerEvent& event) override;
    void onDrag(engine::PointerEvent& event) override;
    void onDragEnd(engine::PointerEvent& event) override;

    engine::Link<engine::ScrollView> parentScrollView_;
    BOOST_DESCRIBE_CLASS(ScrollViewMergeWithParentScrollView, (engine::Component), (), (), ())
};

// Lays the widget out once more in the frame after its size has changed.
class TransformSizeUpdate final : public engine::Component {
    void onCreated() override { setEnabled(false); }
    void onRectChanged() override { setEnabled(true); }
    void onFrame(float delta) override;
    BOOST_DESCRIBE_CLASS(TransformSizeUpdate, (engine::Component), (), (), ())
};

class EnableOnCreated final : public engine::Component {
    void onCreated() override;

    std::vector<engine::Link<engine::SceneObject>> objectsToEnable_;
    BOOST_DESCRIBE_CLASS(EnableOnCreated, (engine::Component), (), (), (objectsToEnable_))
};

}  // namespace TorqStage::UI
