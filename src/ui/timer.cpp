#include "ui/timer.h"

#include <fmt/format.h>

#include <cmath>

#include "core/number_pattern.h"
#include "engine/time.h"

namespace TorqStage::UI {

TimerFormatter::TimerFormatter(std::string_view pattern) {
    const auto addText = [&](char c) {
        if (parts_.empty() || parts_.back().unit) parts_.emplace_back();
        parts_.back().text += c;
    };
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        const char c = pattern[i];
        if (c == '\\') {
            if (++i < pattern.size()) addText(pattern[i]);
        } else if (c == 'D' || c == 'H' || c == 'M' || c == 'S') {
            int digits = 1;
            for (const int most = c == 'H' ? 3 : 2; digits < most && i + 1 < pattern.size() && pattern[i + 1] == c; ++i)
                ++digits;
            parts_.push_back({c, digits});
        } else {
            addText(c);
        }
    }
}

std::string TimerFormatter::format(TimeSpan time) const {
    std::string text;
    for (const Part& part : parts_) {
        switch (part.unit) {
            case 'D':
                text += fmt::format("{:0{}}", time.days(), part.digits);
                break;
            case 'H':
                text += part.digits == 3 ? std::to_string(24 * time.days() + time.hours())
                                         : fmt::format("{:0{}}", time.hours(), part.digits);
                break;
            case 'M':
                text += fmt::format("{:0{}}", time.minutes(), part.digits);
                break;
            case 'S':
                text += fmt::format("{:0{}}", time.seconds(), part.digits);
                break;
            default:
                text += part.text;
        }
    }
    return text;
}

double CountdownTimer::Rest::now() const {
    return running ? std::max(seconds - (WallClock::passed() - since).totalSeconds(), 0.0) : seconds;
}

void CountdownTimer::Rest::set(double left, bool run) {
    seconds = left;
    since = WallClock::passed();
    running = run;
}

CountdownTimer::CountdownTimer(double duration) {
    write(BinderProperty::countdownRestProperty, Function<double>([rest = rest_] { return rest->now(); }));
    write(BinderProperty::dateTimeProperty, DateTime::minimum());  // what shows it may have counted to a date before
    setActive(false);
    if (duration > 0) setDuration(duration);
}

void CountdownTimer::setActive(bool active) {
    rest_->set(rest_->now(), active);
    write(BinderProperty::countdownEnableProperty, active);
}

void CountdownTimer::setDuration(double seconds) {
    duration_ = seconds;
    rest_->set(seconds, rest_->running);
    write(BinderProperty::countdownAmountProperty, seconds);
}

void CountdownTimer::updateRemaining(double seconds) {
    rest_->set(seconds, rest_->running);
    write(BinderProperty::countdownRemainingProperty, seconds);
}

double TimerBase::currentTime() const { return engine::Time::now(); }

void TimerBase::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<bool>(BinderProperty::countdownEnableProperty, [this](bool running) {
        running_ = running;
        lastFrameTime_ = currentTime();
        updatePassiveTimer();
    });
    watch<double>(BinderProperty::countdownAmountProperty, [this](double seconds) {
        duration = seconds;
        remainingTime_ = rest(seconds);
        updatePassiveTimer();
    });
    watch<double>(BinderProperty::countdownRemainingProperty,
                  [this](double seconds) { remainingTime_ = rest(seconds); });
    watch<DateTime>(BinderProperty::dateTimeProperty, [this](DateTime finish) {
        finish_ = finish;
        if (finish != DateTime::minimum()) duration = timeLeft();
    });
}

double TimerBase::rest(double told) const {
    const Value ask = myScope_->getProperty(BinderProperty::countdownRestProperty);
    return ask.empty() ? told : ask.get<Function<double>>()();
}

void TimerBase::updatePassiveTimer() { disableTime_ = running_ && !object().active() ? currentTime() : none; }

void TimerBase::onFrame(float) {
    if (running_) {
        remainingTime_ = finish_ != DateTime::minimum()
                             ? timeLeft()
                             : std::max(remainingTime_ - (currentTime() - lastFrameTime_), 0.0);
        setValue(remainingTime_);
        if (remainingTime_ <= 0) {
            running_ = false;
            callBack(BinderProperty::timeUpCallbackProperty);
        }
    }
    lastFrameTime_ = currentTime();
}

void TimerBase::onEnabled() {
    if (running_ && disableTime_ != none) {
        remainingTime_ = std::max(remainingTime_ - (currentTime() - disableTime_), 0.0);
        disableTime_ = none;
    }
    lastFrameTime_ = currentTime();
}

void WidgetTimerBinder::onCreated() {
    findControl(myText_);
    if (timerFormat_ == TimerFormat::Custom) textTemplate_ = TimerFormatter(myText_->text());
}

void WidgetTimerBinder::monitorProperties() {
    TimerBase::monitorProperties();
    watch<CountdownTimer::Formatter>(
        BinderProperty::timeFormatterProperty,
        [this](const CountdownTimer::Formatter& formatter) { timerFormatter_ = formatter; });
}

void WidgetTimerBinder::setValue(double secondsLeft) {
    if (timerFormat_ == TimerFormat::Custom) {
        const TimeSpan time{static_cast<std::int64_t>(secondsLeft * TimeSpan::ticksPerSecond)};
        myText_->setText(timerFormatter_ ? timerFormatter_(time) : textTemplate_.format(time));
    } else if (timerFormat_ == TimerFormat::SecondsFrac) {
        myText_->setText(formatNumber(secondsLeft, "F1"));
    } else {
        myText_->setText(std::to_string(static_cast<std::int64_t>(secondsLeft)));
    }
    callBack(BinderProperty::timeChangeCallbackProperty, {static_cast<float>(secondsLeft)});
}

void WidgetTimerImageFillBinder::setValue(double secondsLeft) {
    const float part = duration > 0 ? static_cast<float>(secondsLeft / duration) : 0;
    myImage_->setFill(invert_ ? 1 - part : part);
}

}  // namespace TorqStage::UI
