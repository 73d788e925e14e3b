#pragma once

#include <string>
#include <string_view>

namespace Kelmar::inline Localization {

// Arabic as it is drawn: joined letter forms, in the order from left to right. Every line for itself; {placeholders}
// and <tags> stay whole.
std::string shapeArabic(std::string_view text, bool keepDiacritics = false, bool hinduDigits = true);

}  // namespace Kelmar::inline Localization
