#pragma once

#include <string>
#include <string_view>

namespace TorqEngine {

// Bytes as plain text: A to Z, a to z, 0 to 9, "+" and "/", filled up with "=".
std::string toBase64(std::string_view bytes);
std::string fromBase64(std::string_view text);  // anything else is a format error

}  // namespace TorqEngine
