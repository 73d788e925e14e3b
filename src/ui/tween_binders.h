#pragma once

#include "engine/curve.h"
#include "engine/graphic.h"
#include "engine/particles.h"
#include "ui/widget_binder.h"

namespace TorqStage::UI {

// Plays one short movement of its object when the model names it. At rest it takes no time.
class TweenBinder : public WidgetBinder {
public:
    void startTween(const std::string& id);
    void resetTween(const std::string& id);

protected:
    void onStarted() override;
    void monitorProperties() override;
    void onFrame(float delta) override;

    virtual float getDuration() const = 0;
    virtual void onStartTween() {}
    virtual void onResetTween() { doTween(0); }
    virtual void doTween(float time) = 0;  // takes the pose of that time

private:
    std::string tweenId_;
    float duration_ = 0, timer_ = 0;

    BOOST_DESCRIBE_CLASS(TweenBinder, (WidgetBinder), (), (), (tweenId_))
};

class AnchoredPositionTweenBinder final : public TweenBinder {
public:
    void setAnchoredPosition(float time) { doTween(time); }

private:
    void onCreated() override { findControl(myRectangle_); }
    float getDuration() const override { return std::max(posCurveX_.length(), posCurveY_.length()); }
    void doTween(float time) override { myRectangle_->setAt({posCurveX_.at(time), posCurveY_.at(time)}); }

    engine::Link<engine::Rect> myRectangle_;
    engine::Curve posCurveX_, posCurveY_;
    BOOST_DESCRIBE_CLASS(AnchoredPositionTweenBinder, (TweenBinder), (), (), (myRectangle_, posCurveX_, posCurveY_))
};

// The base of movements from one place to another.
class LerpTweenBinder : public TweenBinder {
protected:
    float getDuration() const override { return lerpCurve_.length(); }
    float way(float time) const { return std::clamp(lerpCurve_.at(time), 0.0f, 1.0f); }

private:
    engine::Curve lerpCurve_;
    BOOST_DESCRIBE_CLASS(LerpTweenBinder, (TweenBinder), (), (), (lerpCurve_))
};

class AnchoredDestPositionTweenBinder final : public LerpTweenBinder {
    void onCreated() override;
    void doTween(float time) override { myRectangle_->setAt(lerp(startingPos_, destination_, way(time))); }

    engine::Link<engine::Rect> myRectangle_;
    Vector2 destination_, startingPos_;
    BOOST_DESCRIBE_CLASS(AnchoredDestPositionTweenBinder, (LerpTweenBinder), (), (), (myRectangle_, destination_))
};

// Between two objects, wherever they are by then.
class PositionPointTweenBinder final : public LerpTweenBinder {
    void doTween(float time) override {
        object().setPosition(lerp(startPoint_->position(), destPoint_->position(), way(time)));
    }

    engine::Link<engine::SceneObject> startPoint_, destPoint_;
    BOOST_DESCRIBE_CLASS(PositionPointTweenBinder, (LerpTweenBinder), (), (), (startPoint_, destPoint_))
};

class RotationPointTweenBinder final : public LerpTweenBinder {
    void doTween(float time) override { object().setAngles(lerp(startRotation_, destRotation_, way(time))); }

    Vector3 startRotation_, destRotation_;
    BOOST_DESCRIBE_CLASS(RotationPointTweenBinder, (LerpTweenBinder), (), (), (startRotation_, destRotation_))
};

// The base of those that have a curve for each axis.
class AxesTweenBinder : public TweenBinder {
protected:
    float getDuration() const override {
        return std::max({scaleCurveX_.length(), scaleCurveY_.length(), scaleCurveZ_.length()});
    }
    Vector3 axes(float time) const { return {scaleCurveX_.at(time), scaleCurveY_.at(time), scaleCurveZ_.at(time)}; }

private:
    engine::Curve scaleCurveX_, scaleCurveY_, scaleCurveZ_;
    BOOST_DESCRIBE_CLASS(AxesTweenBinder, (TweenBinder), (), (), (scaleCurveX_, scaleCurveY_, scaleCurveZ_))
};

class RotationTweenBinder final : public AxesTweenBinder {
    void doTween(float time) override { object().setAngles(axes(time)); }
    BOOST_DESCRIBE_CLASS(RotationTweenBinder, (AxesTweenBinder), (), (), ())
};

class ScaleTweenBinder final : public AxesTweenBinder {
    void doTween(float time) override { object().setLocalScale(axes(time)); }
    BOOST_DESCRIBE_CLASS(ScaleTweenBinder, (AxesTweenBinder), (), (), ())
};

class UniformScaleTweenBinder final : public TweenBinder {
    float getDuration() const override { return scaleCurve_.length(); }
    void doTween(float time) override { object().setLocalScale(Vector3{1, 1, 1} * scaleCurve_.at(time)); }

    engine::Curve scaleCurve_;
    BOOST_DESCRIBE_CLASS(UniformScaleTweenBinder, (TweenBinder), (), (), (scaleCurve_))
};

// Moves the shown part of a texture.
class WidgetRawImageRectTweenBinder final : public TweenBinder {
    void onCreated() override { findControl(myRawImage_); }
    float getDuration() const override { return std::max(rectCurveX_.length(), rectCurveY_.length()); }
    void doTween(float time) override;

    engine::Link<engine::RawImage> myRawImage_;
    engine::Curve rectCurveX_, rectCurveY_;
    BOOST_DESCRIBE_CLASS(WidgetRawImageRectTweenBinder, (TweenBinder), (), (), (myRawImage_, rectCurveX_, rectCurveY_))
};

class ColorAlphaTweenBinder : public TweenBinder {
protected:
    virtual Colour getColor() const = 0;
    virtual void setColor(Colour colour) = 0;

private:
    float getDuration() const override { return alphaCurve_.length(); }
    void doTween(float time) override;

    engine::Curve alphaCurve_;
    BOOST_DESCRIBE_CLASS(ColorAlphaTweenBinder, (TweenBinder), (), (), (alphaCurve_))
};

class WidgetColorAlphaTweenBinder : public ColorAlphaTweenBinder {
    void onCreated() override { findControl(myUIGraphic_); }
    Colour getColor() const override { return myUIGraphic_->colour(); }
    void setColor(Colour colour) override { myUIGraphic_->setColour(colour); }

    engine::Link<engine::Graphic> myUIGraphic_;
    BOOST_DESCRIBE_CLASS(WidgetColorAlphaTweenBinder, (ColorAlphaTweenBinder), (), (), (myUIGraphic_))
};

// The same for sprites of the scene and for texts.
class SpriteColorAlphaTweenBinder final : public WidgetColorAlphaTweenBinder {
    BOOST_DESCRIBE_CLASS(SpriteColorAlphaTweenBinder, (WidgetColorAlphaTweenBinder), (), (), ())
};
class RichColorAlphaTweenBinder final : public WidgetColorAlphaTweenBinder {
    BOOST_DESCRIBE_CLASS(RichColorAlphaTweenBinder, (WidgetColorAlphaTweenBinder), (), (), ())
};

// Of the upper end of the range that particles take their colours from.
class ParticleColorMaxAlphaTweenBinder final : public ColorAlphaTweenBinder {
    void onCreated() override { findControl(myParticleSystem_); }
    Colour getColor() const override { return myParticleSystem_->colourMax(); }
    void setColor(Colour colour) override { myParticleSystem_->setColourMax(colour); }

    engine::Link<engine::Particles> myParticleSystem_;
    BOOST_DESCRIBE_CLASS(ParticleColorMaxAlphaTweenBinder, (ColorAlphaTweenBinder), (), (), (myParticleSystem_))
};

}  // namespace TorqStage::UI
