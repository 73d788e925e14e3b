#pragma once

#include "core/process_wide.h"
#include "engine/graphic.h"
#include "futures/future_with_progress.h"
#include "rules/texts/language.h"

namespace Kelmar::inline Localization {

using namespace TorqEngine;

struct FontPair {
    std::string originalFont, newFont;
};
BOOST_DESCRIBE_STRUCT(FontPair, (), (originalFont, newFont))
struct FontChangeSetting {
    CustomSystemLanguage language = CustomSystemLanguage::English;
    std::vector<FontPair> fontPairs;
};
BOOST_DESCRIBE_STRUCT(FontChangeSetting, (), (language, fontPairs))

// Gives every text on screen the font that its language wants instead of the one it was designed with.
class LocalizationFontChanger final : public Object {
public:
    using TextLink = engine::Link<engine::Text>;

    LocalizationFontChanger();
    static const Ref<LocalizationFontChanger>& instance() { return singleton<LocalizationFontChanger>(); }
    // Texts that were designed with a preloaded font keep it in all these languages.
    void registerSettings(const std::vector<FontChangeSetting>& settings,
                          const std::vector<Ref<engine::Font>>& preloaded = {});
    void registerText(const TextLink& text);
    void unregisterText(const TextLink& text);
    void registerAll(const engine::SceneObject& root);  // every text below it, hidden ones too

private:
    void changeFonts();
    using Designed = std::pair<CustomSystemLanguage, std::string>;  // a language and the designed font's name
    struct TextHolder {
        TextLink text;
        std::string defaultFontName;
    };
    void changeFont(const TextHolder& holder);
    void setFont(engine::Text& text, const Ref<engine::Font>& font);

    std::map<const engine::Text*, TextHolder> textCollection_;
    std::map<Designed, std::string> settingsDic_;
    Ref<Registration> following_;
};

// Says in a template which fonts serve which language, and brings some along.
class RichFontSettings final : public engine::Component {
public:
    // A variant of a font by its name, such as "Main_Outline", loaded once.
    static Ref<Future<Ref<engine::Material>>> getMaterialFuture(const std::string& materialName);

private:
    void onCreated() override;

    std::vector<FontChangeSetting> settings_;
    std::vector<Ref<engine::Material>> preloadMaterials_;
    std::vector<Ref<engine::Font>> preloadFonts_;
    BOOST_DESCRIBE_CLASS(RichFontSettings, (engine::Component), (), (), (settings_, preloadMaterials_, preloadFonts_))
};

// A text in the scene. All of those with the same material share a copy of it, so that the scene can change how they
// look without touching the texts on the screens.
class WorldSpaceRichText final : public engine::Text {
    void onCreated() override;
    bool rich() const override { return true; }

    BOOST_DESCRIBE_CLASS(WorldSpaceRichText, (engine::Text), (), (), ())
};

// For templates that are copied later: their texts follow the language while they live.
class RichFontChangerLateBinding final : public engine::Component {
    void onCreated() override;
    void onDestroyed() override;

    std::vector<LocalizationFontChanger::TextLink> wrappedTexts_;
    BOOST_DESCRIBE_CLASS(RichFontChangerLateBinding, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Localization
