#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/big_int.h"
#include "core/extensions/enum_extension.h"
#include "core/extensions/string_extension_methods.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Reads the commands in tables, such as "Currency(Soft0,2500)", and joins the keys of their rows.
struct InfoUtil {
    struct Command {
        std::string name;                    // empty for a text without parentheses
        std::vector<std::string> arguments;  // each may be a command again
    };

    static Command parseCommand(std::string_view text);
    // The name as a member of T, in any case. Fails when it is none.
    template <class T>
    static T parseCommand(std::string_view text, std::vector<std::string>& arguments) {
        Command command = parseCommand(text);
        arguments = std::move(command.arguments);
        return EnumExtension::parseAsEnum<T>(command.name, true);
    }

    // A whole amount, which may be written as 2500 or 2.5e9. Anything else fails.
    static BigInt parseAmount(std::string_view text);

    template <class... Part>
    static std::string genKey(const Part&... parts) {
        return StringExtensionMethods::join(std::vector<std::string>{toText(parts)...}, "_");
    }
    static std::vector<std::string> extractKey(std::string_view key);
};

}  // namespace Kelmar::inline Hoardkeep
