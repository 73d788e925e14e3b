#pragma once

#include <string>
#include <string_view>

#include "core/big_int.h"

namespace TorqEngine {

// Writes a number after a pattern: "D3" (at least three digits), "F2" (two decimals), "N0" (thousands with commas and
// no decimals), "P1" (per cent), or digits drawn out: "0" always shows, "#" only where there is something, "," groups
// thousands, "%" multiplies by 100. An unknown pattern gives the plain number.
std::string formatNumber(const BigInt& number, std::string_view pattern);
std::string formatNumber(double number, std::string_view pattern);

}  // namespace TorqEngine
