#pragma once

#include "ui/widget_binder.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// The art of an offer, which is only loaded when the offer is shown for the first time.
class UIOnDemandPopupPackageElement : public UIElement {
public:
    UIOnDemandPopupPackageElement();
    void setModel(const std::string& name);
    void clearModel() { write(ExtendedBinderProperty::packageGameObjName, std::string()); }
    bool isPackageLoaded(const std::string& name) const;

private:
    std::map<std::string, bool> packageLoaded_;  // by the name of the template, once it was asked for
};

// Shows that art below its object. What was loaded stays for the next time; what arrives after something else was asked
// for waits hidden.
class WidgetOnDemandPopupPackageBinder final : public WidgetBinder {
    void monitorProperties() override;
    void loadPanel(const std::string& path);
    void setPanel(const engine::Link<engine::SceneObject>& panel);

    engine::Link<engine::SceneObject> currentPanel_;
    std::string wantedPath_;
    std::map<std::string, engine::Link<engine::SceneObject>> cacheDict_;
    BOOST_DESCRIBE_CLASS(WidgetOnDemandPopupPackageBinder, (WidgetBinder), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
