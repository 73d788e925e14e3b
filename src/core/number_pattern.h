#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "core/big_int.h"

namespace TorqEngine {

// Writes a number after a pattern: "D3" (at least three digits), "F2" (two decimals), "N0" (thousands with commas and
// no decimals), "P1" (per cent), or digits drawn out: "0" always shows, "#" only where there is something, "," groups
// thousands, "%" multiplies by 100. An unknown pattern gives the plain number.
std::string formatNumber(const BigInt& number, std::string_view pattern);
std::string formatNumber(double number, std::string_view pattern);
// Floats round what their own text says: 0.285f is 0.285, though as a double it lies a hair below.
double asWritten(float number);
template <std::same_as<float> Float>
std::string formatNumber(Float number, std::string_view pattern) {
    return formatNumber(asWritten(number), pattern);
}

}  // namespace TorqEngine
