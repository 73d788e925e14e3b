#pragma once

#include <optional>
#include <string>

#include "core/object.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The idle income of some time, paid at once. Read from an id such as "InstantCash2h".
struct InstantCashInfo {
    std::string toString() const;  // as lists show it

    std::string instantCashID;
    int instantCashDurationMinutes = 0;
    std::string instantCashDurationDisplay;
};

struct InstantCashInfoManager {
    static Ref<const InstantCashInfo> get(const std::string& id);  // none for a text that is no such id
    static std::string getSpriteName() { return "item_instantCash"; }
};

// How long such an item works: the "30m", "2h" or "1d" at the end of its id.
struct ItemDuration {
    static std::optional<ItemDuration> parse(std::string text);

    int minutes = 0;
    std::string display;
};

}  // namespace Kelmar::inline Hoardkeep
