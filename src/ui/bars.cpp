/*
 * Turns amounts within a range into the texts and fill fractions that progress bars publish.
 */
#include "ui/bars.h"

#include <algorithm>

namespace TorqStage::UI {

void SimpleBar::setCurrent(std::int64_t amount, bool capped, bool invert) {
    capped_ = capped;
    invert_ = invert;
    if (capped) amount = std::max(min_, std::min(max_, amount));
    current_ = amount;
    write(BinderProperty::currentValueProperty, amount - min_);
    write(BinderProperty::maxProperty, max_ == 0 ? Value("-") : Value(max_ - min_));
    // In a range from 100 to 300, 150 fills 0.25, or 0.75 when inverted. The earlier cases keep an
    // empty range from being divided by.
    const float part = amount > max_ ? 1 : amount < min_ || max_ <= min_ ? 0 : calculatePercentage(amount);
    write(BinderProperty::fillPercentProperty, invert ? 1 - part : part);
}

float SimpleBar::calculatePercentage(std::int64_t amount) const {
    return static_cast<float>(amount - min_) / static_cast<float>(max_ - min_);
}

void SimpleBar::updateMinMax(std::int64_t min, std::int64_t max) {
    min_ = min;
    max_ = max;
    // Texts and fill depend on both ends, so the last amount is written again with its last flags.
    setCurrent(current_, capped_, invert_);
}

void PreviewBar::updateMinMax(std::int64_t min, std::int64_t max) {
    previewBar_.updateMinMax(min, max);
    SimpleBar::updateMinMax(min, max);
}

void PreviewBar::preview(std::int64_t amount) {
    previewBar_.setCurrent(amount);
    const std::int64_t more = amount - current();
    // to_string brings its own minus sign, so only a plus is added.
    write(changePreviewProperty, more == 0 ? "" : (more > 0 ? "+" : "") + std::to_string(more));
}

float TweenedBar::part(std::int64_t amount) const {
    // An empty range counts as full once its end is reached.
    if (max_ == min_) return amount >= max_ ? 1 : 0;
    return std::min(1.0f, static_cast<float>(amount - min_) / static_cast<float>(max_ - min_));
}

}  // namespace TorqStage::UI
