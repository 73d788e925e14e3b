#pragma once

#include "ui/highlights.h"
#include "ui/panel_elements.h"
#include "ui/timer.h"

// Small pieces that many screens use.
namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Plays its tween whenever it is shown; again and again, if wanted.
class AutoPlayTweenElement : public TweenElement {
public:
    AutoPlayTweenElement(std::string tweenID, bool loop) : tweenID_(std::move(tweenID)) {
        if (loop) setTweenFinishCallback([this](const std::string& id) { startTween(id); });
        AutoPlayTweenElement::setEnabled(true);
    }
    void setEnabled(bool enabled) override {
        TweenElement::setEnabled(enabled);
        if (enabled) startTween(tweenID_);
    }

private:
    std::string tweenID_;
};

// Three lights that twinkle.
class BlingTweenElement : public UIElement {
public:
    void setEnabled(bool enabled) override {
        UIElement::setEnabled(enabled);
        for (auto* tween : {&bling1, &bling2, &bling3}) tween->setEnabled(enabled);
    }
    Part<AutoPlayTweenElement> bling1{*this, "bling1", "bling1", true}, bling2{*this, "bling2", "bling2", true},
        bling3{*this, "bling3", "bling3", true};
};

// A red dot on a button: there is news behind it. It follows changes only, so it is made before a save is read.
class NotifierElement : public AutoPlayTweenElement {
public:
    explicit NotifierElement(const std::string& id);

private:
    Ref<Registration> reg_;
};

// A countdown that says in the player's language how long it still takes.
class LocalizedCountdown : public CountdownTimer {
public:
    LocalizedCountdown();
};

// Lets taps on the clear parts of a button's picture through.
class AlphaButton final : public engine::Component {
    void onStarted() override { object().get<engine::Image>()->setHitAlpha(AlphaThreshold_); }

    float AlphaThreshold_ = 0.1f;
    BOOST_DESCRIBE_CLASS(AlphaButton, (engine::Component), (), (), (AlphaThreshold_))
};

// Moves an edge of the screen out from under the display's notch.
class AvoidNotchScript final : public engine::Component {
    void onCreated() override;

    bool moveUpper_ = true, moveLower_ = false;
    BOOST_DESCRIBE_CLASS(AvoidNotchScript, (engine::Component), (), (), (moveUpper_, moveLower_))
};

// A highlight that goes from button to button with the player's clicks. The selection alone brings it up only once.
class ButtonSelectedGraphic final : public Highlight, public engine::PressHandler {
public:
    static void resetFirstSelected();

private:
    void onEnabled() override;
    void onDisabled() override;
    void onSelect() override;
    void onDeselect() override;
    void onClick(engine::PointerEvent&) override;
    engine::Link<engine::SceneObject> graphicOf(engine::SceneObject& selected) const override;

    bool dontDisableOnDeselect_ = false;
    BOOST_DESCRIBE_CLASS(ButtonSelectedGraphic, (Highlight), (), (), (dontDisableOnDeselect_))
};

}  // namespace Kelmar::inline Hoardkeep
