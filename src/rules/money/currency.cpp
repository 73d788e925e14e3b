/*
 * Groups the currencies by use and builds the text tags that show their pictures.
 */
#include "rules/money/currency.h"

#include "core/enumeration.h"

namespace Kelmar::inline Hoardkeep {

const std::vector<CurrencyType>& CurrencyHelper::softCurrencyTypes() {
    static const std::vector<CurrencyType> types = {CurrencyType::Soft0, CurrencyType::Soft1};
    return types;
}

const std::vector<CurrencyType>& CurrencyHelper::gachaCurrencyTypes() {
    static const std::vector<CurrencyType> types = {CurrencyType::HardCurrency, CurrencyType::GachaTicket};
    return types;
}

std::string CurrencyHelper::toRichSpriteText(CurrencyType currency) {
    // The sprite's name contains the enumerator's: HardCurrency needs a sprite called
    // currency_HardCurrency, so renaming one means renaming the other.
    return "<sprite name=currency_" + TorqEngine::enumName(currency) + ">";
}

std::string CurrencyHelper::setRichSpritePrefix(CurrencyType currency, const std::string& text) {
    return toRichSpriteText(currency) + text;
}

}  // namespace Kelmar::inline Hoardkeep
