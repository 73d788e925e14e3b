/*
 * Goes through the game's content without playing it and ends with exit code 0 if there were no
 * errors, else 1. checkContent runs the steps in order: tables with all that their rows refer to,
 * translations, the objects of the content, and last each UI panel shown together with its model.
 * Checks of a single reference throw at the first thing missing, while the walks over tables,
 * texts and panels log an error and go on. Later steps rely on earlier ones: sprites need the
 * bound atlases, and texts need the loaded tables.
 */
#include "game/check.h"

#include <fmt/format.h>

#include <map>
#include <set>

#include "engine/audio.h"
#include "engine/check.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/sprite.h"
#include "game/boot/dev_main.h"
#include "game/features.h"
#include "game/shell/model_binders.h"
#include "game/shell/rich_text_binders.h"
#include "host/tables/table_check.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/config_data_loader.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/reward.h"
#include "rules/money/cost_handler.h"
#include "rules/shop/package_controller.h"
#include "rules/table_rules.h"
#include "rules/texts/localization.h"
#include "rules/texts/localization_resolver.h"
#include "rules/texts/sprite_resolver.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/elevator_info.h"
#include "rules/tower/world_info.h"
#include "ui/graphic_binders.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {

using engine::Log;
using engine::SceneObject;

namespace {

// Throws where the walks only log, so the first missing thing ends the check of that value, and
// its further faults show once this one is mended.
void mustExist(bool exists, const char* kind, const std::string& name) {
    if (!exists) throw KeyNotFoundError(fmt::format("there is no {} \"{}\"", kind, name));
}
void checkSprite(const std::string& name) {
    mustExist(static_cast<bool>(engine::SpriteAtlas::find(name)), "sprite", name);
}
void checkTemplate(const std::string& path) {
    mustExist(static_cast<bool>(engine::Resources::load<SceneObject>(path)), "template", path);
}
void checkSound(const std::string& event) {
    const auto known = engine::Audio::events();
    mustExist(std::find(known.begin(), known.end(), event) != known.end(), "sound", event);
}

// What rows refer to. One more kind of row needs an overload here and its name in `checkReference`.

void check(const LocalizationKey& text) {
    // An empty key means that the row has no text, which is allowed.
    mustExist(text.key.empty() || LocalizationInfoManager::instance()->containsKey(text.key), "text", text.key);
}

void readCost(const std::string& text) { CostHandler::decodeCost(text); }
void readReward(const std::string& text) {
    const auto reward = RewardDispatcher::decodeReward(text);
    reward->localizedTitle();  // fails for what doesn't exist
    reward->localizedDescription();
}
// Costs and rewards are written as commands: "DragonSoul(5)", "Boost(2,30m,3)". A wrong one would fail in a
// player's hand.
void check(const std::string& text) {
    // Only letters directly followed by "(" count as a command. In "Boost(2,30m,3)" the first
    // other character is the bracket at 5, so it is read; "icon_3" stops at "_", and a bare
    // "Boost" has no other character, so both pass unread.
    const std::size_t name = text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz");
    if (name == 0 || name == std::string::npos || text[name] != '(') return;
    std::string faults;
    // The text doesn't say which of the two it is, so it is tried as a cost and then as a reward.
    // The first reader that succeeds ends the check; if both fail, the error carries both reasons.
    for (void (*read)(const std::string&) : {readCost, readReward}) {
        try {
            return read(text);
        } catch (...) {
            faults += ". " + Exception::current().message();
        }
    }
    throw FormatError(text + " is neither a cost nor a reward" + faults);
}

// The skill's text is part of two sprite names, one for the normal icon and one for the disabled,
// so a new skill or attribute needs both pictures.
void checkCharacter(const BaseCharacterInfo& character, const std::string& skill) {
    checkSprite(character.iconName);
    checkSprite("icon_" + skill);
    checkSprite("icon_" + skill + "_disable");
    checkTemplate("UIModels/" + character.uiModelName);
    checkSound("event:/Greetings/" + character.greetingSound);
}
void check(const DragonInfo& dragon) {
    checkCharacter(dragon, toText(dragon.skillType));
    checkTemplate(dragon.modelPath);
    checkTemplate(dragon.projectilePath);
}
void check(const BankManagerInfo& manager) { checkCharacter(manager, toText(manager.attribute)); }
void check(const ElevatorManagerInfo& manager) { checkCharacter(manager, toText(manager.attribute)); }

void check(const WorldInfo& world) {
    // The id is built into three names: a world "3" needs the sprites map_3_floor and icon_world3
    // and an island world_3 on the map.
    checkSprite("map_" + world.worldID + "_floor");
    checkSprite("icon_world" + world.worldID);
    const auto map = engine::Resources::load<SceneObject>("UIDragon/WorldMap/world_map_panel");
    const std::string island = "world_" + world.worldID;
    const auto parts = map->getAllInChildren<TorqNamespaceScope>(true);
    // The name has to match in full, and only objects with a TorqNamespaceScope are looked at: a
    // plain object called world_3 isn't enough.
    mustExist(std::ranges::any_of(parts, [&](const auto& part) { return part->object().name() == island; }), "island",
              island);
}

void check(const DragonTalentInfo& talent) { checkSprite(talent.getKey()); }

void check(const AccessoriesInfo& accessory) {
    checkSprite(accessory.iconPath);
    checkSprite(accessory.spineDecorationPath);
}

void check(const GachaInfo& gacha) { checkSprite("egg_" + gacha.gachaID); }

void check(const BountyMissionItemInfo& mission) {
    checkSprite(mission.spriteName);
    checkSprite(mission.mapSprite());
    checkSprite(mission.mapSprite() + "_side");
    checkTemplate("BountyMission/Monsters/" + mission.templateName);
}

void check(const ExpeditionInfo& route) {
    // The background is a texture of its own and not part of an atlas, so checkSprite couldn't
    // find it.
    const auto background = engine::Resources::load<engine::Texture>(route.bgTexturePath);
    mustExist(static_cast<bool>(background), "picture", route.bgTexturePath);
    checkSprite(route.fgSpriteName);
}

void check(const ProductInfo& product) {
    LocalizationResolver::localizeTitle(product);  // tells when it has none
    const ProductCategory section = product.category;
    if (section == ProductCategory::Hidden) return;  // its offer has a picture
    // A bundle needs two pictures, its own and a banner. Anything else shows its first reward, so
    // it must have one, and needs a banner only as an addon or daily delivery.
    if (product.isBundle())
        checkSprite(SpriteResolver::getBundleSpriteName(product.productId));
    else
        checkSprite(product.getRewards().at(0)->spriteName());
    if (product.isBundle() || section == ProductCategory::Addon || section == ProductCategory::DailyDelivery)
        checkSprite(SpriteResolver::getBannerSpriteName(product.productId));
}
void check(const PackageInfo& offer) { checkTemplate(offer.templateName); }
void check(const DailyRewardInfo& calendar) {
    LocalizationResolver::localizedDailyReward(calendar.type);
    checkSprite(SpriteResolver::getBannerSpriteName(calendar.type));
}

// Compares the exact type with each row type in turn and calls the overload of the one that
// matches; that match is what makes the cast from void valid. A type that isn't listed is passed
// over in silence.
template <class... Row>
void checkAnyOf(const Type& type, const void* value) {
    ((*type.info == typeid(Row) ? check(*static_cast<const Row*>(value)) : void()), ...);
}
void checkReference(const Type& type, const void* value) {
    checkAnyOf<LocalizationKey, std::string, WorldInfo, DragonInfo, BankManagerInfo, ElevatorManagerInfo,
               DragonTalentInfo, AccessoriesInfo, GachaInfo, BountyMissionItemInfo, ExpeditionInfo, ProductInfo,
               PackageInfo, DailyRewardInfo>(type, value);
}

void checkTables() {
    const std::string folder = engine::Paths::streaming() + "/ConfigData";
    const auto loading = ConfigDataLoader::instance()->load(std::make_shared<WebStorage>(folder));
    // Loading goes on in the background, so the engine is kept running until it is done. Without
    // this the lookups below would meet tables that are still empty.
    engine::Engine::runUntil([&] { return loading->isCompleted(); });
    for (const IConfigInfoLoader* table : ConfigDataLoader::instance()->loaders()) {
        // Each file is read a second time in its raw form, since checkTable examines the bytes and
        // not the loaded rows.
        const std::string file = folder + "/" + table->byteFileName();
        if (engine::Files::exists(file))
            checkTable(*table, engine::Files::read(file), checkReference);
        else
            Log::error("There is no table " + table->dataPrefix());
    }
    // These rules come last, when all tables have been loaded.
    for (const std::string& fault : brokenTableRules()) Log::error(fault);
}

// The pictures within a text. A name with placeholders is known only when it is shown.
void checkPictures(const std::string& text, const std::string& where) {
    constexpr std::string_view picture = "<sprite name=";
    for (std::size_t at = text.find(picture); at != std::string::npos; at = text.find(picture, at)) {
        at += picture.size();
        // For "<sprite name=clock3>" this gives "clock3". If the ">" is missing, the rest of the
        // text is taken as the name and most likely reported.
        const std::string name = text.substr(at, text.find('>', at) - at);
        if (name.find('{') == std::string::npos && !engine::SpriteAtlas::find(name))
            Log::error("There is no sprite \"" + name + "\" for the text " + where);
    }
}

// What a text leaves open, such as "{0}" and "<sprite name=clock3>".
std::multiset<std::string> gaps(const std::string& text) {
    // A multiset ignores the order but not the number: "{0} of {1}" matches "{1}: {0}", while "{0}
    // {0}" doesn't match "{0}".
    std::multiset<std::string> found;
    for (std::size_t at = 0; (at = text.find_first_of("{<", at)) != std::string::npos;) {
        // A gap that is never closed reaches to the end of the text. One inside a tag belongs to
        // the tag, so "<color={0}>" is a single gap.
        const std::size_t end = std::min(text.find(text[at] == '{' ? '}' : '>', at), text.size());
        found.insert(text.substr(at, end - at + 1));
        at = end;
    }
    return found;
}

void checkTranslations() {
    const auto& texts = *LocalizationInfoManager::instance();
    for (const CustomSystemLanguage language : LocalizationInfoManager::supportedLanguage()) {
        // getString answers in the language that is set, so it has to be switched before the rows
        // are read.
        LocalizationInfoManager::setLanguage(language, false);
        for (const auto& row : texts.allValues()) {
            const std::string text = texts.getString(row->key);
            if (text.empty()) Log::error("The text " + row->key + " is not there in " + toText(language));
            checkPictures(text, row->key + " in " + toText(language));
            // English is the measure. An empty translation of a text with gaps is reported here as
            // well as above.
            if (gaps(text) != gaps(row->English))
                Log::error("The text " + row->key + " has other gaps in " + toText(language));
        }
    }
    // The panels are checked after this and would otherwise be shown in the last language of the
    // list.
    LocalizationInfoManager::setLanguage(CustomSystemLanguage::English, false);
}

void checkObject(const SceneObject& object) {
    const auto binder = object.get<WidgetBinder>();
    if (binder && !object.getInParents<ComponentScope>()) Log::error("No scope above " + binder->toString());
    if (const auto model = object.get<StaticUISpine>(); model && !model->spineID().empty())
        engine::guarded(&object, [&] { checkTemplate("UIModels/" + model->spineID()); });
    const auto text = object.get<engine::Text>();
    if (!text) return;
    // With a localizing component the text of the object is a key, so it is looked up. Without one
    // it is shown as it stands, and only its pictures can be wrong.
    if (!object.get<LocalizedRichText>() && !object.get<LocalizedText>())
        checkPictures(text->text(), "of " + object.path());
    else if (!LocalizationInfoManager::instance()->containsKey(text->text()))
        Log::error("There is no text \"" + text->text() + "\" for " + object.path());
}

// Binders begin when their object is first shown, and some of them hide what is below: so all is shown until nothing
// new can begin.
void showEverything(SceneObject& object) {
    object.setActive(true);
    // Goes over a copy, because showing a child may start binders that add or remove children of
    // this object.
    for (const auto& child : std::vector(object.children())) showEverything(*child);
}

// Names what a template shows and its model doesn't have. What is left out as a whole is named once.
void compareWithModel(SceneObject& panel) {
    // A scope counts as having a model once it holds at least one key. A part without one is named
    // only if the scope above has one, so parts within a missing part stay unmentioned.
    const auto hasModel = [](const engine::Link<ComponentScope>& scope) { return scope && !scope->getKeys().empty(); };
    for (const auto& part : panel.getAllInChildren<TorqNamespaceScope>(true))
        if (!hasModel(part) && hasModel(part->object().getInParents<ComponentScope>(false)))
            Log::error("The model has no part for " + part->object().path());
    // Texts in a scope without a model are left out, as the missing part has been named already.
    for (const auto& text : panel.getAllInChildren<WidgetTextBinder>(true))
        if (hasModel(text->findScope()))
            for (const std::string& key : text->missingKeys())
                Log::error("The model never writes \"" + key + "\" for " + text->object().path());
}

// What models write and what templates show, by the last word of its name: one model may serve several templates.
class Values {
public:
    void look(SceneObject& panel) {
        // Makes "shop.token" into "token". A key without a dot stays whole, since npos + 1 wraps
        // to 0.
        const auto lastWord = [](const std::string& key) { return key.substr(key.rfind('.') + 1); };
        for (const auto& scope : panel.getAllInChildren<TorqScope>(true)) {
            for (const std::string& key : scope->watchedKeys()) shown_.insert(lastWord(key));
            // Only strings and whole numbers are gathered, as other values needn't appear as text.
            // For a word written in several places, the first is kept as the example.
            for (const std::string& key : scope->getKeys())
                if (const Value value = scope->getProperty(key); value.is<std::string>() || value.is<int>())
                    written_.emplace(lastWord(key), key + " of " + scope->object().path());
        }
    }
    // Makes sense only after every panel has been looked at, since a later template may show what
    // an earlier one doesn't.
    void nameUnshown() const {  // which is no fault yet
        for (const auto& [word, where] : written_)
            if (!shown_.contains(word)) Log::warning("No template shows " + where);
    }

private:
    std::set<std::string> shown_;
    std::map<std::string, std::string> written_;
};

}  // namespace

void checkPanels() {
    engine::Scene::create("game")->add<DevMain>()->setEnabled(false);  // installs its services and doesn't go on
    // Has to be set before the first template is shown, or its image binders would begin without a
    // way to find sprites.
    WidgetImageBinder::setSpriteLoader(&engine::SpriteAtlas::find);
    const auto& ui = UIController::instance();
    // The panels are placed beneath this root, so it must be there before the first of them.
    ui->loadRoot("LocalUI/UIRoot");
    Values values;
    for (const auto& panel : Features::instance()->allPanels()) {
        const auto made = engine::Resources::load<SceneObject>(panel.path);
        if (!made) {
            Log::error("There is no template " + panel.path);
            continue;
        }
        const auto shown = engine::Scene::instantiate(engine::Link<SceneObject>(made), ui->uiRoot());
        ui->attachUI(panel.name(), panel.model());
        constexpr int deepest = 12;  // binders above one another
        // Each round shows what the last one brought forth, and a step of no time lets the new
        // binders begin. Binders nested deeper than 12 wouldn't all have begun when the comparison
        // starts.
        for (int i = 0; i < deepest; ++i) {
            showEverything(*shown);
            engine::Engine::step(0);
        }
        // Comparing and gathering need the finished panel, so both come after the rounds and
        // before it is destroyed.
        compareWithModel(*shown);
        values.look(*shown);
        engine::Scene::destroy(shown);
    }
    values.nameUnshown();
}

int checkContent() {
    // Comes before everything else, since nearly every later step looks up sprites.
    engine::Check::bindAtlases();
    checkTables();
    checkTranslations();
    engine::Check::content(checkObject);
    checkPanels();
    // Read only after the last step, so that the exit code covers all of them.
    const int errors = engine::Check::errors();
    Log::info(errors == 0 ? "All content is in order." : std::to_string(errors) + " errors in the content.");
    engine::Engine::quit(errors == 0 ? 0 : 1);
    return engine::Engine::run();
}

}  // namespace Kelmar::inline Hoardkeep
