/*
 * Gives registered texts the font that the current language asks for, and hands out font
 * materials. Settings fill settingsDic_, and texts enter textCollection_ with the name of their
 * designed font. On registration and on a language change, changeFont looks up language and
 * designed font, loads the new font and leaves the swap to setFont. Settings have to be there
 * before the texts, because registering a text looks them up at once and logs an error if it finds
 * nothing.
 */
#include "game/shell/fonts.h"

#include "core/process_wide.h"
#include "engine/log.h"
#include "host/assets/asset_manager.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Localization {
namespace {

// Loads by material name, shared by all who ask, whether still running or done.
ProcessWide<std::map<std::string, Ref<Future<Ref<engine::Material>>>>> loadedMaterial;
ProcessWide<std::map<Ref<engine::Material>, Ref<engine::Material>>> materialDic;  // to the scene's copies

}  // namespace

LocalizationFontChanger::LocalizationFontChanger()
    : following_(LocalizationController::instance()->OnLanguageChanged.register_([this] { changeFonts(); })) {}

void LocalizationFontChanger::registerSettings(const std::vector<FontChangeSetting>& settings,
                                               const std::vector<Ref<engine::Font>>& preloaded) {
    for (const FontChangeSetting& setting : settings)
        for (const FontPair& pair : setting.fontPairs)
            if (!settingsDic_.try_emplace({setting.language, pair.originalFont}, pair.newFont).second)
                engine::Log::error("Duplicate Font Settings detected for Text Component: " + pair.originalFont +
                                   " in " + toText(setting.language));
    // Runs after the pairs and overwrites them: a preloaded font maps to itself, but only for
    // languages that occur in these settings.
    for (const FontChangeSetting& setting : settings)
        for (const auto& font : preloaded) settingsDic_[{setting.language, font->name()}] = font->name();
}

void LocalizationFontChanger::registerText(const TextLink& text) {
    if (!text->font()) return;
    const auto [at, added] = textCollection_.try_emplace(text.get(), TextHolder{text, text->font()->name()});
    // A living text keeps its first entry. By now it may wear a swapped font, and taking that name
    // for the designed one would break later lookups. The key is an address, which a new text can
    // inherit from a destroyed one; the dead link gives that away.
    if (!added && at->second.text) return;
    at->second = {text, text->font()->name()};  // new, or at the place of one that has gone
    changeFont(at->second);
}

void LocalizationFontChanger::unregisterText(const TextLink& text) {
    std::erase_if(textCollection_, [&](const auto& entry) { return entry.second.text == text; });
}

void LocalizationFontChanger::registerAll(const engine::SceneObject& root) {
    for (const auto& text : root.getAllInChildren<engine::Text>(true)) registerText(text);
}

void LocalizationFontChanger::changeFonts() {
    // changeFont reads through the link, so entries whose text is gone have to go first.
    std::erase_if(textCollection_, [](const auto& entry) { return !entry.second.text; });
    for (const auto& [key, holder] : textCollection_) changeFont(holder);
}

void LocalizationFontChanger::changeFont(const TextHolder& holder) {
    const auto language = LocalizationInfoManager::systemLanguage();
    // The designed name is the key, not the present one, so a text finds its way from any language
    // to any other.
    const auto setting = settingsDic_.find({language, holder.defaultFontName});
    if (setting == settingsDic_.end())
        return engine::Log::error("Font Settings not found for: " + holder.text->object().name(), holder.text.get());
    if (holder.text->font()->name() == setting->second) return;
    TorqStage::AssetManager::instance()
        ->requireAssetAsync<engine::Font>("Font/" + setting->second)
        ->onSuccess([this, text = holder.text, language](const Ref<engine::Font>& font) {
            // Loading takes time. If the text has gone or the language has changed again by then,
            // the font is dropped, since the later change has made its own request.
            if (text && language == LocalizationInfoManager::systemLanguage()) setFont(*text, font);
        });
}

// A variant of the old font's material, such as "Main_Outline", becomes the same variant of the new font's.
void LocalizationFontChanger::setFont(engine::Text& text, const Ref<engine::Font>& font) {
    // Both names have to be read before setFont, as they tell which variant the text had.
    const std::string oldFont = text.font()->name();
    const std::string material = text.material() ? text.material()->name() : "";
    text.setFont(font);
    // From "Main" to "Other", the material "Main_Outline" leaves "_Outline" and asks for
    // "Other_Outline". A plain "Main", a name with "_Default" or one that does not begin with the
    // old font's name asks for nothing.
    if (!material.starts_with(oldFont) || material == oldFont || material.find("_Default") != std::string::npos) return;
    RichFontSettings::getMaterialFuture(font->name() + material.substr(oldFont.size()))
        ->onComplete([text = TextLink(&text), font](const Validation<Ref<engine::Material>>& outcome) {
            if (outcome.hasException()) return engine::Log::exception(outcome.exception());
            // Another font may have been set while the material loaded; its material must not be
            // replaced by this one.
            if (text && text->font() == font) text->setMaterial(outcome.value());
        });
}

Ref<Future<Ref<engine::Material>>> RichFontSettings::getMaterialFuture(const std::string& materialName) {
    auto& loading = (*loadedMaterial)[materialName];
    // A failed load is not kept: the next request starts a new one. A running or finished one is
    // handed out again.
    if (!loading || loading->isFailure()) {
        engine::Log::info("Start Loading Material: " + materialName);
        loading = TorqStage::AssetManager::instance()->requireAssetAsync<engine::Material>("Font/" + materialName);
    }
    return loading;
}

void RichFontSettings::onCreated() {
    LocalizationFontChanger::instance()->registerSettings(settings_, preloadFonts_);
    // Stored as finished loads, so getMaterialFuture returns these without asking the asset
    // manager.
    for (const auto& material : preloadMaterials_) (*loadedMaterial)[material->name()] = Future<>::success(material);
}

void WorldSpaceRichText::onCreated() {
    if (!material()) return;
    auto& copy = (*materialDic)[material()];
    // The first text with a material makes the copy, and later ones find it under the original.
    if (!copy) copy = material()->copy();
    setMaterial(copy);
}

void RichFontChangerLateBinding::onCreated() {
    // The list is kept so that onDestroyed signs off exactly the texts that were signed on here.
    wrappedTexts_ = object().getAllInChildren<engine::Text>(true);
    for (const auto& text : wrappedTexts_) LocalizationFontChanger::instance()->registerText(text);
}

void RichFontChangerLateBinding::onDestroyed() {
    for (const auto& text : wrappedTexts_) LocalizationFontChanger::instance()->unregisterText(text);
}

}  // namespace Kelmar::inline Localization
