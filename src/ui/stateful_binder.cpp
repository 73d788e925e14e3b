#include "ui/stateful_binder.h"

#include "core/parse.h"

namespace TorqStage::UI {

std::set<std::string> stateNames(std::string_view list) {
    std::set<std::string> names;
    while (true) {
        const std::size_t comma = std::min(list.find(','), list.size());
        names.emplace(trimmed(list.substr(0, comma)));
        if (comma == list.size()) return names;
        list.remove_prefix(comma + 1);
    }
}

WidgetStatefulBinder::StateDict WidgetStatefulBinder::generateStateDict() {
    StateDict dict;
    for (const auto& child : object().children())
        dict.emplace_back(stateNames(child->name()), engine::Link<engine::SceneObject>(child));
    return dict;
}

void WidgetStatefulBinder::doChangeState(const std::string& state) {
    for (const auto& [names, child] : getStateDict())
        if (child) child->setActive(names.contains(state));
}

void WidgetStatefulColorBinder::doChangeState(const std::string& state) {
    const Colour* colour = find(state);
    myImage_->setColour(colour ? *colour : Colour{});
}

void WidgetStatefulImageBinder::doChangeState(const std::string& state) {
    const Ref<engine::Sprite>* sprite = find(state);
    myImage_->setSprite(sprite ? *sprite : Ref<engine::Sprite>());
    myImage_->setEnabled(sprite != nullptr);
}

void WidgetStatefulImageMaterialBinder::doChangeState(const std::string& state) {
    const Ref<engine::Material>* material = find(state);
    myImage_->setMaterial(material ? *material : Ref<engine::Material>());
}

}  // namespace TorqStage::UI
