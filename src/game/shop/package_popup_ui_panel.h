#pragma once

#include "game/shop/on_demand_popup_package.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

struct PackageRecord;

// Shows the present offer in its own art. However the player closes it, the offer's time begins.
class PackagePopupUIPanel final : public AnimatedPopupPanel<PackagePopupUIPanel> {
public:
    PackagePopupUIPanel();
    // Opens when an offer waits that has been there at the last look already, and its art is loaded.
    void inquire();
    void cleanUp() override;

private:
    void onPackageUpdated(const PackageRecord& record);
    void buy();

    Part<UIOnDemandPopupPackageElement> frame_{*this, ""};
    Part<ButtonElement> openButton_{*this, "openButton"}, cancelButton_{*this, "cancelButton"};
    Property<std::string> price_{openButton_, "price"};
    std::string art_;  // the name of its template
    Ref<Registration> packageReg_;
};

}  // namespace Kelmar::inline Hoardkeep
