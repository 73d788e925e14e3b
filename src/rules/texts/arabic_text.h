#pragma once

#include <string>
#include <string_view>

namespace Kelmar::inline Localization {

// Arabic as it is drawn: joined letter forms, in the order from left to right. Every line for itself; {placeholders}
// and <sprite name=…> stay whole, and <color=…>…</color> goes around the same words as before.
std::string shapeArabic(std::string_view text, bool keepDiacritics = false, bool hinduDigits = true);

}  // namespace Kelmar::inline Localization
