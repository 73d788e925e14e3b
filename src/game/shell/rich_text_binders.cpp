#include "game/shell/rich_text_binders.h"

#include "engine/log.h"
#include "game/shell/fonts.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {

void LocalizedRichText::onCreated() {
    if (!myRichText_) myRichText_ = object().get<engine::Text>();
    localizeText();
    onLocalizationReg_ = LocalizationController::instance()->OnLanguageChanged.register_([this] { localizeText(); });
}

void LocalizedRichText::localizeText() {
    if (localizationKey_.key.empty()) localizationKey_.key = myRichText_->text();
    const std::string text = localizationKey_.localized();
    myRichText_->setText(text);
    if (const auto binder = object().get<WidgetTextBinder>(); binder && binder->started()) binder->changeTemplate(text);
    if (const auto timer = object().get<WidgetTimerBinder>()) timer->forceResetFormatter(text);
}

void RichRealTimeTimerBinder::onCreated() {
    epoch_ = WallClock::now();
    WidgetTimerBinder::onCreated();
    engine::Log::warning("The real-time timer is obsolete: use RichSynchronizedTimeTimerBinder", &object());
}

void WidgetStatefulStaticRichBinder::onCreated() {
    WidgetStatefulBase::onCreated();
    findControl(myTMP_);
    if (canChangeText_ && isLocalizedText_)
        onLocalizationReg_ = LocalizationController::instance()->OnLanguageChanged.register_([this] {
            if (hasState()) doChangeState(currentState());
        });
}

void WidgetStatefulStaticRichBinder::doChangeState(const std::string& state) {
    const RichTextItem* item = find(state);
    if (canChangeText_)
        myTMP_->setText(!item ? "" : isLocalizedText_ ? LocalizationKey(item->text).localized() : item->text);
    if (canChangeColor_) myTMP_->setColour(item ? item->color : Colour{});
    if (canChangeMaterial_) setMaterial(item ? item->materialSuffix : "");
}

void WidgetStatefulStaticRichBinder::setMaterial(const std::string& suffix) {
    const Ref<engine::Font>& font = myTMP_->font();
    if (!font) return;
    if (suffix.empty()) return myTMP_->setMaterial(font->material());
    RichFontSettings::getMaterialFuture(font->name() + suffix)
        ->onSuccess(
            [text = myTMP_, state = currentState(), self = engine::Link(this)](const Ref<engine::Material>& material) {
                if (self && self->currentState() == state) text->setMaterial(material);
            });
}

void WidgetStatefulRichTextBinder::onCreated() {
    WidgetStatefulStaticRichBinder::onCreated();
    textBinder_ = object().get<WidgetTextBinder>();
    if (textBinder_) textBinder_->findScope();
}

void WidgetStatefulRichTextBinder::doChangeState(const std::string& state) {
    WidgetStatefulStaticRichBinder::doChangeState(state);
    if (canChangeText_ && textBinder_ && !myTMP_->text().empty()) textBinder_->changeTemplate(myTMP_->text());
}

}  // namespace Kelmar::inline Hoardkeep
