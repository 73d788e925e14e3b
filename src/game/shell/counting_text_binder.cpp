#include "game/shell/counting_text_binder.h"

#include <fmt/format.h>
#include <charconv>

namespace Kelmar::inline Hoardkeep {
namespace {

// "12.3k" is 12.3, one decimal and "k".
struct Amount {
    explicit Amount(const std::string& text) {
        const std::size_t end = std::min(text.find_first_not_of("0123456789."), text.size());
        const std::size_t point = text.find('.');
        if (point < end) decimals = static_cast<int>(end - point - 1);
        std::from_chars(text.data(), text.data() + end, number);
        isNumber = end > 0;
        unit = text.substr(end);
    }
    double number = 0;
    int decimals = 0;
    bool isNumber = false;
    std::string unit;
};

}  // namespace

void CountingTextBinder::setText(const std::string& text) {
    if (text == target_) return;
    const Amount shown(getText()), wanted(text);
    target_ = text;
    const bool countable = started() && shown.isNumber && wanted.isNumber && shown.unit == wanted.unit;
    from_ = shown.number;
    to_ = wanted.number;
    time_ = 0;
    setEnabled(countable);
    if (!countable) WidgetTextBinder::setText(text);
}

void CountingTextBinder::onFrame(float delta) {
    time_ += delta;
    const float left = 1 - time_ / countTime_;
    if (left <= 0) {
        setEnabled(false);
        return WidgetTextBinder::setText(target_);
    }
    const Amount wanted(target_);
    const double now = to_ + (from_ - to_) * left * left;
    WidgetTextBinder::setText(fmt::format("{:.{}f}{}", now, wanted.decimals, wanted.unit));
}

}  // namespace Kelmar::inline Hoardkeep
