#pragma once

#include <string>

#include "core/object.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The idle income of some time, paid at once. Read from an id such as "InstantCash2h".
struct InstantCashInfo {
    std::string toString() const;  // "2h Instant Cash"

    std::string instantCashID;
    int instantCashDurationMinutes = 0;
    std::string instantCashDurationDisplay;
};

struct InstantCashInfoManager {
    static Ref<const InstantCashInfo> get(const std::string& id);  // none for a text that is no such id
    static std::string getSpriteName() { return "item_instantCash"; }
};

}  // namespace Kelmar::inline Hoardkeep
