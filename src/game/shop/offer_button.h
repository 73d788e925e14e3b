#pragma once

#include "game/shell/decorations.h"

namespace Kelmar::inline Hoardkeep {

struct PackageRecord;

// Leads to the present offer, and is there for as long as that runs.
class OfferButton : public ButtonElement {
public:
    OfferButton();

private:
    void onPackageUpdated(const PackageRecord& record);

    Part<LocalizedCountdown> timer_{*this, ""};
    Ref<Registration> packageReg_;
};

}  // namespace Kelmar::inline Hoardkeep
