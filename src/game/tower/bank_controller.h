#pragma once

#include "engine/components.h"
#include "observable/seq/mutable_single_seq.h"
#include "rules/tower/modifiers.h"

namespace Kelmar::inline Hoardkeep {

// The bank with its manager.
class BankController final : public engine::Component {
public:
    void initialize(const std::string&) {}
    void start() {}
    void clear() {}
    void updateUpgradeCostMultipler(float) {}

    BOOST_DESCRIBE_CLASS(BankController, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
