#pragma once

#include "core/localized_exception.h"
#include "online/synchronized_time.h"
#include "ui/stateful_binder.h"
#include "ui/text_binder.h"
#include "ui/timer.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Shows the text of a key and follows the player's language. Without a key, what the control shows is the key.
class LocalizedRichText final : public engine::Component {
public:
    void localizeText();

private:
    void onCreated() override;

    engine::Link<engine::Text> myRichText_;
    LocalizationKey localizationKey_;
    Ref<Registration> onLocalizationReg_;
    BOOST_DESCRIBE_CLASS(LocalizedRichText, (engine::Component), (), (), (myRichText_, localizationKey_))
};

// A countdown that no moving of the device's clock shortens: to a date by the corrected clock, of a length by the time
// that really passes. It shows nothing new while the server is being asked for its time.
class RichSynchronizedTimeTimerBinder final : public WidgetTimerBinder {
    void onFrame(float delta) override {
        if (SynchronizedTime::initialized()) WidgetTimerBinder::onFrame(delta);
    }
    double currentTime() const override { return WallClock::passed().totalSeconds(); }
    DateTime now() const override { return SynchronizedTime::now(); }

    BOOST_DESCRIBE_CLASS(RichSynchronizedTimeTimerBinder, (WidgetTimerBinder), (), (), ())
};

// A countdown by the device's own clock. The player can move that one, so nothing new should count on it.
class RichRealTimeTimerBinder final : public WidgetTimerBinder {
    void onCreated() override;
    double currentTime() const override { return (WallClock::now() - epoch_).totalSeconds(); }

    DateTime epoch_;
    BOOST_DESCRIBE_CLASS(RichRealTimeTimerBinder, (WidgetTimerBinder), (), (), ())
};

struct RichTextItem {
    std::string text;
    Colour color;
    std::string materialSuffix;
};
BOOST_DESCRIBE_STRUCT(RichTextItem, (), (text, color, materialSuffix))
struct RichTextState {
    std::string stateName;
    RichTextItem textItem;
};
BOOST_DESCRIBE_STRUCT(RichTextState, (), (stateName, textItem))

// A label whose text, colour and outline are chosen by "state".
class WidgetStatefulStaticRichBinder : public WidgetStatefulBase<RichTextItem> {
protected:
    void onCreated() override;
    StateDict generateStateDict() override { return dictOf(texts_, &RichTextState::textItem); }
    void doChangeState(const std::string& state) override;

    engine::Link<engine::Text> myTMP_;
    bool canChangeText_ = true;

private:
    void setMaterial(const std::string& suffix);

    bool canChangeColor_ = true, canChangeMaterial_ = false;
    bool isLocalizedText_ = false;
    std::vector<RichTextState> texts_;
    Ref<Registration> onLocalizationReg_;
    BOOST_DESCRIBE_CLASS(WidgetStatefulStaticRichBinder, (WidgetBinder), (), (myTMP_, canChangeText_),
                         (canChangeColor_, canChangeMaterial_, isLocalizedText_, texts_))
};

// The same where the state's text is a template for the text binder beside it.
class WidgetStatefulRichTextBinder final : public WidgetStatefulStaticRichBinder {
    void onCreated() override;
    void doChangeState(const std::string& state) override;

    engine::Link<WidgetTextBinder> textBinder_;
    BOOST_DESCRIBE_CLASS(WidgetStatefulRichTextBinder, (WidgetStatefulStaticRichBinder), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
