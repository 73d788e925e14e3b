#include "ui/text_binder.h"

#include "core/localized_exception.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace TorqStage::UI {

void TextTemplateHelper::parseVariables(const std::string& rawText, std::vector<std::string>& parts,
                                        const std::function<void(const std::string&, std::size_t)>& onMatch) {
    parts.clear();
    std::size_t written = 0;
    for (std::size_t open = rawText.find('{'); open != std::string::npos; open = rawText.find('{', open)) {
        const std::size_t close = rawText.find('}', open);
        if (close == std::string::npos) break;
        if (close == open + 1) {
            open = close;
            continue;
        }
        if (open > written) parts.push_back(rawText.substr(written, open - written));
        parts.emplace_back();
        onMatch(rawText.substr(open + 1, close - open - 1), parts.size() - 1);
        written = open = close + 1;
    }
    if (written < rawText.size()) parts.push_back(rawText.substr(written));
}

std::string TextTemplateHelper::writeTemplate(const std::vector<std::string>& parts) {
    std::string text;
    for (const std::string& part : parts) text += part;
    return text;
}

void WidgetTextBinder::onStarted() {
    findScope();
    if (const std::string text = getText(); !text.empty()) changeTemplate(text);
    monitorProperties();
    started_ = true;
}

void WidgetTextBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (canChangeText_)
        watch<std::string>(BinderProperty::textProperty, [this](const std::string& text) { changeText(text); });
    if (canChangeTemplate_)
        watch<std::string>(BinderProperty::templateProperty, [this](const std::string& text) { changeTemplate(text); });
}

void WidgetTextBinder::unmonitorAllProperties() {
    for (Placeholder& placeholder : placeholders_) placeholder.watch = {};
    WidgetBinder::unmonitorAllProperties();
}

void WidgetTextBinder::restart() {
    if (!std::exchange(shouldRestart_, false)) return;
    findScope();  // the template stays: what is shown now is filled in already
    watchPlaceholders();
    monitorProperties();
}

void WidgetTextBinder::changeTemplate(const std::string& text) {
    placeholders_.clear();
    TextTemplateHelper::parseVariables(text, template_, [&](const std::string& name, std::size_t part) {
        placeholders_.push_back({name, part, {}});
    });
    watchPlaceholders();
    writeTemplate();
}

void WidgetTextBinder::watchPlaceholders() {
    if (!myScope_) return;
    for (std::size_t i = 0; i < placeholders_.size(); ++i)
        placeholders_[i].watch = myScope_->monitorProperty(placeholders_[i].name, [this, i](const Value& value) {
            if (value.empty()) engine::Log::error("Null value passed to Variable: " + placeholders_[i].name, &object());
            template_[placeholders_[i].part] = value.toString();
            writeTemplate();
        });
}

std::vector<std::string> WidgetTextBinder::missingKeys() const {
    std::vector<std::string> missing;
    for (const Placeholder& placeholder : placeholders_)
        if (!myScope_->contains(placeholder.name)) missing.push_back(placeholder.name);
    return missing;
}

void WidgetTextBinder::setText(const std::string& text) {
    if (!myText_) return engine::Log::error("Text is null at SceneObject: " + object().name());
    myText_->setText(text);
}

void LocalizedText::onCreated() {
    if (!engine::Engine::isPlaying()) return;
    if (const auto text = object().get<engine::Text>()) text->setText(LocalizationKey(text->text()).localized());
}

}  // namespace TorqStage::UI
