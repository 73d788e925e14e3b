/*
 * Puts objects into a scene from small JSON templates and checks which font and material their
 * texts end up with. Each template passes through the template reader and is instantiated, and its
 * components are then reached through the link that comes back. The font settings are placed
 * before the texts, and the language is changed only when all of them are in the scene.
 */
#include "game/shell/fonts.h"

#include "core/json.h"
#include "engine/template_reader.h"
#include "rules/texts/localization.h"
#include "tests/engine/running_engine.h"

namespace Kelmar {
namespace {

class Fonts : public RunningEngine {
protected:
    Fonts() { engine::Components::add<RichFontSettings, RichFontChangerLateBinding, WorldSpaceRichText>(); }
    static engine::Link<engine::SceneObject> place(const std::string& json) {
        const Ref<engine::SceneObject> made = engine::TemplateReader("made").read(parseJson(json), "made");
        return engine::Scene::instantiate(engine::Link<engine::SceneObject>(made));
    }
};

TEST_F(Fonts, ThatATemplateBringsAlongStayInEveryLanguage) {
    place(
        R"({"RichFontSettings": {"preloadFonts": ["Font/Main_ko"], "settings": [{"language": "Japanese", "fontPairs": [
        {"originalFont": "Main", "newFont": "Main_ja"}, {"originalFont": "Main_ko", "newFont": "Main_ja"}]}]}})");
    // The prefix stops in the middle of the font's path, and each call below adds the name and the
    // closing braces.
    const std::string texts = R"({"RichFontChangerLateBinding": {}, "Text": {"font": "Font/)";
    const auto usual = place(texts + R"(Main"}})"), preloaded = place(texts + R"(Main_ko"}})");
    LocalizationInfoManager::setLanguage(CustomSystemLanguage::Japanese, false);
    steps(3);
    EXPECT_EQ(usual->get<engine::Text>()->font()->name(), "Main_ja");
    // The settings pair Main_ko with Main_ja too, yet this text keeps its font, because Main_ko is
    // among the preloaded ones.
    EXPECT_EQ(preloaded->get<engine::Text>()->font()->name(), "Main_ko");
}

TEST_F(Fonts, TheSceneLooksAsItWantsWithoutTheScreens) {
    const std::string material = R"({"font": "Font/Main", "material": "Font/Main_Outline"}})";
    const auto screen = place(R"({"Text": )" + material)->get<engine::Text>();
    const auto one = place(R"({"WorldSpaceRichText": )" + material)->get<WorldSpaceRichText>(),
               other = place(R"({"WorldSpaceRichText": )" + material)->get<WorldSpaceRichText>();
    // Both world space texts share one material, so writing to it through one of them would show
    // in the other, but the text of the screen must keep its own value of 0.
    EXPECT_EQ(one->material(), other->material());
    one->material()->set("grey", 1.0f);
    EXPECT_EQ(screen->material()->get<float>("grey"), 0);
}

}  // namespace
}  // namespace Kelmar
