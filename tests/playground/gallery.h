#pragma once

#include "engine/components.h"

namespace playground {

// Opens a screen on which every element and binder is at work.
class Gallery final : public engine::Component {
    void onCreated() override;
    BOOST_DESCRIBE_CLASS(Gallery, (engine::Component), (), (), ())
};

}  // namespace playground
