#pragma once

#include "engine/components.h"
#include "observable/seq/mutable_single_seq.h"
#include "rules/tower/modifiers.h"

namespace Kelmar::inline Hoardkeep {

// The warehouse below the winch, where the elevator unloads and the carriers load.
class WarehouseController final : public engine::Component {
public:
    void initialize(const std::string&) {}
    void start() {}
    void clear() {}
    void updateUpgradeCostMultipler(float) {}

    BOOST_DESCRIBE_CLASS(WarehouseController, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
