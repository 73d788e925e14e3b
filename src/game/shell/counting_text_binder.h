#pragma once

#include "ui/text_binder.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// An amount that counts up or down to its new value instead of jumping there. Where the unit behind the number changes
// too, as from 999 to 1.00k, the new text stands there at once.
class CountingTextBinder final : public WidgetTextBinder {
    void setText(const std::string& text) override;
    void onFrame(float delta) override;

    float countTime_ = 0.4f;

    std::string target_;
    double from_ = 0, to_ = 0;
    float time_ = 0;
    BOOST_DESCRIBE_CLASS(CountingTextBinder, (WidgetTextBinder), (), (), (countTime_))
};

}  // namespace Kelmar::inline Hoardkeep
