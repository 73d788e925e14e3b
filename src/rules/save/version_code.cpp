#include "rules/save/version_code.h"

#include "core/errors.h"
#include "core/parse.h"

namespace Kelmar::inline Hoardkeep {

VersionCode::VersionCode(std::string_view text) {
    std::string_view rest = text;
    for (std::uint8_t* number : {&a, &b, &c}) {
        const auto parsed = TorqEngine::parseInteger(rest.substr(0, rest.find('.')));
        if (!parsed || *parsed < 0 || *parsed > 255)
            throw TorqEngine::FormatError("No version of three numbers: \"" + std::string(text) + "\"");
        *number = static_cast<std::uint8_t>(*parsed);
        rest.remove_prefix(std::min(rest.find('.'), rest.size() - 1) + 1);
    }
}

std::string VersionCode::toString() const {
    return std::to_string(a) + "." + std::to_string(b) + "." + std::to_string(c);
}

}  // namespace Kelmar::inline Hoardkeep
