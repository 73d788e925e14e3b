#pragma once

#include "engine/components.h"

namespace Kelmar::inline Hoardkeep {

// The carriers between the warehouse and the bank.
class DeliveryController final : public engine::Component {
public:
    void initialize(const std::string&) {}
    void start() {}
    void clear() {}
    void updateTransporterMovingSpeedMultipler(float) {}
    void updateTransporterLoadingSpeedMultipler(float) {}
    void updateTransporterMaxLoadMultipler(float) {}

    BOOST_DESCRIBE_CLASS(DeliveryController, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
