#pragma once

#include "core/pair.h"
#include "ui/ui_element.h"

namespace TorqStage::UI {

// The models of progress bars over whole amounts: "current" and "max" for texts, "fillPercent" for the picture.
class SimpleBar : public UIElement {
public:
    SimpleBar() { write(BinderProperty::fillPercentProperty, 0.0f); }
    SimpleBar(std::int64_t min, std::int64_t max) : SimpleBar() { SimpleBar::updateMinMax(min, max); }
    SimpleBar(std::int64_t min, std::int64_t max, bool full, bool invert) : SimpleBar(min, max) {
        setCurrent(full ? max : min, true, invert);
    }

    std::int64_t current() const { return current_; }
    std::int64_t min() const { return min_; }
    std::int64_t max() const { return max_; }
    std::int64_t currentRelative() const { return current_ - min_; }
    float fillPercent() const { return read<float>(BinderProperty::fillPercentProperty); }
    // A capped amount is kept within the range; an inverted bar is full at its minimum.
    void setCurrent(std::int64_t amount, bool capped = false, bool invert = false);
    virtual void updateMinMax(std::int64_t min, std::int64_t max);

protected:
    float calculatePercentage(std::int64_t amount) const;  // the part of the range, without bounds

private:
    std::int64_t min_ = 0, max_ = 0, current_ = 0;
    bool capped_ = false, invert_ = false;
};

// A bar with a second one inside that shows where an action would lead.
class PreviewBar : public SimpleBar {
public:
    static constexpr char changePreviewProperty[] = "changePreview";

    PreviewBar() = default;
    PreviewBar(std::int64_t min, std::int64_t max) : PreviewBar() { PreviewBar::updateMinMax(min, max); }
    void updateMinMax(std::int64_t min, std::int64_t max) override;
    void preview(std::int64_t amount);
    void setPreviewEnable(bool enable) { previewBar_.setEnabled(enable); }
    std::string previewAmount() const { return read<std::string>(changePreviewProperty); }
    void setPreviewAmount(const std::string& amount) { write(changePreviewProperty, amount); }

private:
    Part<SimpleBar> previewBar_{*this, "preview"};
};

// Describes a count from one value to another; hidden until it starts.
class RollingBar : public SimpleBar {
public:
    RollingBar() { setEnabled(false); }
    RollingBar(float start, float end) : RollingBar() {
        setStartValue(start);
        setEndValue(end);
    }
    float startValue() const { return read<float>(BinderProperty::counterStartValueProperty); }
    void setStartValue(float value) { write(BinderProperty::counterStartValueProperty, value); }
    float endValue() const { return read<float>(BinderProperty::counterEndValueProperty); }
    void setEndValue(float value) { write(BinderProperty::counterEndValueProperty, value); }
    float duration() const { return read<float>(BinderProperty::counterDurationProperty); }
    void setDuration(float seconds) { write(BinderProperty::counterDurationProperty, seconds); }
    void start() { setEnabled(true); }
};

// A fill that moves from one amount to another at its own pace.
class TweenedBar : public UIElement {
public:
    TweenedBar() = default;
    TweenedBar(std::int64_t min, std::int64_t max) { updateMinMax(min, max); }
    void updateMinMax(std::int64_t min, std::int64_t max) { min_ = min, max_ = max; }
    void setCurrent(std::int64_t from, std::int64_t to) {
        write(BinderProperty::fillPercentProperty, Vector2{part(from), part(to)});
    }
    void setFillRate(float rate) { write(BinderProperty::fillRateProperty, rate); }
    void setFillFinishCallback(Procedure<> action) { onInput(BinderProperty::fillFinishCBProperty, std::move(action)); }

private:
    float part(std::int64_t amount) const;
    std::int64_t min_ = 0, max_ = 0;
};

}  // namespace TorqStage::UI
