#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

namespace Kelmar::inline Hoardkeep {

// What things cost and bring in. Each tier of worlds has a soft currency of its own.
enum class CurrencyType { Soft0 = 0, Soft1 = 1, HardCurrency = 100, GachaTicket = 501, InvasionToken = 502 };
BOOST_DESCRIBE_ENUM(CurrencyType, Soft0, Soft1, HardCurrency, GachaTicket, InvasionToken)

struct CurrencyHelper {
    static const std::vector<CurrencyType>& softCurrencyTypes();
    static const std::vector<CurrencyType>& gachaCurrencyTypes();  // those that draws are paid with
    // The currency's picture within a text.
    static std::string toRichSpriteText(CurrencyType currency);
    static std::string setRichSpritePrefix(CurrencyType currency, const std::string& text);
};

}  // namespace Kelmar::inline Hoardkeep
