#pragma once

#include <string>
#include <string_view>

namespace packer {

// Renders a score (see content/sounds/README.md) to a WAV file.
std::string renderScore(std::string_view json);

}  // namespace packer
