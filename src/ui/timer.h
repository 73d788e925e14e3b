#pragma once

#include <limits>

#include "engine/graphic.h"
#include "ui/widget_binder.h"

namespace TorqStage::UI {

// Times as texts, after a template: D and DD are days, H and HH hours of the day, HHH all hours, M and MM minutes, S
// and SS seconds. A backslash keeps the character behind it.
class TimerFormatter {
public:
    explicit TimerFormatter(std::string_view pattern = {});
    std::string format(TimeSpan time) const;

private:
    struct Part {
        char unit = 0;  // 0 for plain text
        int digits = 0;
        std::string text{};
    };
    std::vector<Part> parts_;
};

// The model of a countdown. It starts and stops it; the binder that shows it counts. One that comes late asks the model
// what is left.
class CountdownTimer : public UIElement {
public:
    using Formatter = Function<TimeSpan, std::string>;  // the time left as the player reads it

    explicit CountdownTimer(double duration = 0);
    bool active() const { return read<bool>(BinderProperty::countdownEnableProperty); }
    void setActive(bool active);
    double duration() const { return duration_; }
    void setDuration(double seconds);
    virtual void start() { setActive(true); }
    void start(double seconds) {
        setDuration(seconds);
        start();
    }
    void setTimer(double seconds) { setDuration(seconds); }
    void updateRemaining(double seconds);
    void pause() { setActive(false); }
    void reset() {
        setDuration(duration_);
        setActive(false);
    }
    void setTimeUpCallback(Procedure<> action) { onInput(BinderProperty::timeUpCallbackProperty, std::move(action)); }
    void setTimeChangeCallback(Procedure<float> action) {
        onInput(BinderProperty::timeChangeCallbackProperty, std::move(action));
    }
    void setTimerFormatter(Formatter formatter) { write(BinderProperty::timeFormatterProperty, std::move(formatter)); }

private:
    // By the time that really passes. The properties know it too, and may outlive this.
    struct Rest {
        double now() const;
        void set(double left, bool run);

        double seconds = 0;
        TimeSpan since;
        bool running = false;
    };
    const std::shared_ptr<Rest> rest_ = std::make_shared<Rest>();
    double duration_ = 0;
};

// A countdown to a moment. When the clock that it is read from is corrected, the time left is too; that of a length
// stays.
class DateTimeTimer : public CountdownTimer {
public:
    DateTimeTimer() { setDuration(0); }
    void setDateTime(DateTime finish) { write(BinderProperty::dateTimeProperty, finish); }
    using CountdownTimer::start;
    void start() override {  // a length
        setDateTime(DateTime::minimum());
        CountdownTimer::start();
    }
    void start(DateTime finish) {
        setDateTime(finish);
        setActive(true);
    }
};

// Counts down in the scene and shows the time left. A hidden countdown goes on: its time is taken off when it shows
// again.
class TimerBase : public WidgetBinder {
protected:
    void monitorProperties() override;
    virtual void setValue(double secondsLeft) = 0;
    // The clocks for lengths and for dates; derived binders may use others.
    virtual double currentTime() const;
    virtual DateTime now() const { return WallClock::now(); }
    void onFrame(float delta) override;
    void onEnabled() override;
    void onDisabled() override { updatePassiveTimer(); }

    double duration = 0;

private:
    // What the model has told may be old, so it is asked, where it can answer.
    double rest(double told) const;
    // Notes when a running countdown was hidden.
    void updatePassiveTimer();
    double timeLeft() const { return std::max((finish_ - now()).totalSeconds(), 0.0); }

    static constexpr double none = std::numeric_limits<double>::lowest();
    DateTime finish_ = DateTime::minimum();  // of a countdown to a date
    double remainingTime_ = 0, lastFrameTime_ = 0;
    double disableTime_ = none;  // when the object was hidden with the countdown running
    bool running_ = false;

    BOOST_DESCRIBE_CLASS(TimerBase, (WidgetBinder), (), (), ())
};

enum class TimerFormat { SecondsFull, SecondsFrac, Custom };
BOOST_DESCRIBE_ENUM(TimerFormat, SecondsFull, SecondsFrac, Custom)

// The time as a text. What the control shows in its template is the pattern of the custom format.
class WidgetTimerBinder : public TimerBase {
public:
    void forceResetFormatter(const std::string& pattern) {
        if (timerFormat_ == TimerFormat::Custom) textTemplate_ = TimerFormatter(pattern);
    }

protected:
    void onCreated() override;
    void monitorProperties() override;
    void setValue(double secondsLeft) override;

private:
    engine::Link<engine::Text> myText_;
    TimerFormat timerFormat_ = TimerFormat::SecondsFull;
    TimerFormatter textTemplate_;
    CountdownTimer::Formatter timerFormatter_;

    BOOST_DESCRIBE_CLASS(WidgetTimerBinder, (TimerBase), (), (), (myText_, timerFormat_))
};

// The time as the fill of an image: full at the start, empty at the end, or the other way round.
class WidgetTimerImageFillBinder : public TimerBase {
protected:
    void onCreated() override { findControl(myImage_); }
    void setValue(double secondsLeft) override;

private:
    engine::Link<engine::Image> myImage_;
    bool invert_ = false;

    BOOST_DESCRIBE_CLASS(WidgetTimerImageFillBinder, (TimerBase), (), (), (myImage_, invert_))
};

}  // namespace TorqStage::UI
