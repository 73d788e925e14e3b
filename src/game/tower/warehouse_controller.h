#pragma once

#include "game/tower/warehouse_ui_panel.h"
#include "ui/scope.h"

namespace Kelmar::inline Hoardkeep {

// The warehouse below the winch, where the elevator unloads and the carriers load. Its money lies in the world's
// record; here is what the elevator's manager changes about the elevator's price.
class WarehouseController final : public engine::Component {
public:
    void initialize(const std::string& mapID) {
        mapID_ = mapID;
        updateUpgradeCostMultipler(1);
        WarehouseUIPanel::instance()->initialize(mapID);
    }
    void start() {}
    void clear() { WarehouseUIPanel::instance()->clear(); }
    void updateUpgradeCostMultipler(float value) { TowerModifiers::instance()->warehouse(mapID_)->setContent({value}); }

private:
    void onCreated() override { object().get<TorqScope>()->setProperty(WarehouseUIPanel::instance()->map()); }

    std::string mapID_;

    BOOST_DESCRIBE_CLASS(WarehouseController, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
