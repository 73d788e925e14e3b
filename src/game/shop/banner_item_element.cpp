/*
 * Draws a banner from three kinds of source: a product, a daily reward track, or a bare sprite and
 * text key. Each public constructor turns its source into a state, a sprite name and a function
 * that yields the name, and the private one writes them.
 */
#include "game/shop/banner_item_element.h"

#include "rules/texts/localization.h"
#include "rules/texts/localization_resolver.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {

BannerItemElement::BannerItemElement(const Ref<const ProductInfo>& product)
    : BannerItemElement(toText(product->category), SpriteResolver::getBannerSpriteName(product->productId),
                        [product] { return LocalizationResolver::localizeTitle(*product); }) {}

// Only the type is captured, since `track` is a reference that may not outlive the banner.
BannerItemElement::BannerItemElement(const DailyRewardInfo& track)
    : BannerItemElement(toText(track.type), SpriteResolver::getBannerSpriteName(track.type),
                        [type = track.type] { return LocalizationResolver::localizedDailyReward(type); }) {}

BannerItemElement::BannerItemElement(const std::string& spriteName, const std::string& textKey)
    : BannerItemElement("Other", spriteName, [textKey] { return LocalizationKey(textKey).localized(); }) {}

BannerItemElement::BannerItemElement(const std::string& state, const std::string& spriteName,
                                     const Function<std::string>& name) {
    setCurrentState(state);
    write(BinderProperty::spriteNameProperty, spriteName);
    write("name", name());
    // The callback keeps its own copy of `name` and calls it anew, so the text is looked up in the
    // language that holds by then.
    languageReg_ =
        LocalizationController::instance()->OnLanguageChanged.register_([this, name] { write("name", name()); });
}

}  // namespace Kelmar::inline Hoardkeep
