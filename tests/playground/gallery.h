#pragma once

#include "engine/components.h"

namespace playground {

// The script's verb `keys`: what templates watch and no model has written. Many keys are there only for those who want
// them, such as "interactable"; a name of one's own in this list is a slip.
void addKeysVerb();

// Opens a screen on which every element and binder is at work.
class Gallery final : public engine::Component {
    void onCreated() override;
    void onFrame(float delta) override;
    BOOST_DESCRIBE_CLASS(Gallery, (engine::Component), (), (), ())
};

}  // namespace playground
