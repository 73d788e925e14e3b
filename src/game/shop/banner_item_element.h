#pragma once

#include "rules/goals/daily_reward_controller.h"
#include "rules/shop/product_info.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// A wide picture with a name in it, which can be a button.
class BannerItemElement : public StateButtonElement<std::string> {
public:
    explicit BannerItemElement(const Ref<const ProductInfo>& product);
    explicit BannerItemElement(const DailyRewardInfo& track);
    BannerItemElement(const std::string& spriteName, const std::string& textKey);

private:
    BannerItemElement(const std::string& state, const std::string& spriteName, const Function<std::string>& name);

    Ref<Registration> languageReg_;
};

}  // namespace Kelmar::inline Hoardkeep
