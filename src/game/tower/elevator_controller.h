#pragma once

#include "engine/components.h"

namespace Kelmar::inline Hoardkeep {

// The cage that brings the floors' money up to the warehouse.
class ElevatorController final : public engine::Component {
public:
    void initialize(const std::string&) {}
    void start() {}
    void clear() {}
    void updateMovementSpeedMultipler(float) {}
    void updateLoadingSpeedMultipler(float) {}
    void updateMaxLoadMultipler(float) {}

    BOOST_DESCRIBE_CLASS(ElevatorController, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
