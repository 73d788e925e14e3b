#include "game/check.h"

#include "engine/audio.h"
#include "engine/check.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/log.h"
#include "game/shell/rich_text_binders.h"
#include "host/tables/table_check.h"
#include "rules/flow/config_data_loader.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// What a row may refer to.
void checkReference(const Type& type, const void* value) {
    if (*type.info != typeid(LocalizationKey)) return;
    const std::string& key = static_cast<const LocalizationKey*>(value)->key;
    if (!key.empty() && !LocalizationInfoManager::instance()->containsKey(key))
        throw KeyNotFoundError("there is no text \"" + key + "\"");
}

void checkTables() {
    const std::string folder = engine::Paths::streaming() + "/ConfigData";
    const auto loading = ConfigDataLoader::instance()->load(std::make_shared<WebStorage>(folder));
    engine::Engine::runUntil([&] { return loading->isCompleted(); });
    for (const IConfigInfoLoader* table : ConfigDataLoader::instance()->loaders()) {
        const std::string file = folder + "/" + table->byteFileName();
        if (engine::Files::exists(file))
            checkTable(*table, engine::Files::read(file), checkReference);
        else
            engine::Log::error("There is no table " + table->dataPrefix());
    }
}

void checkTranslations() {
    const auto& texts = *LocalizationInfoManager::instance();
    for (const CustomSystemLanguage language : LocalizationInfoManager::supportedLanguage()) {
        LocalizationInfoManager::setLanguage(language, false);
        for (const auto& row : texts.allValues())
            if (texts.getString(row->key).empty())
                engine::Log::error("The text " + row->key + " is not there in " + toText(language));
    }
    LocalizationInfoManager::setLanguage(CustomSystemLanguage::English, false);
}

void checkObject(const engine::SceneObject& object) {
    const auto binder = object.get<WidgetBinder>();
    if (binder && !object.getInParents<ComponentScope>()) engine::Log::error("No scope above " + binder->toString());
    const auto text = object.get<engine::Text>();
    if (text && (object.get<LocalizedRichText>() || object.get<LocalizedText>()) &&
        !LocalizationInfoManager::instance()->containsKey(text->text()))
        engine::Log::error("There is no text \"" + text->text() + "\" for " + object.path());
}

}  // namespace

int checkContent() {
    checkTables();
    checkTranslations();
    const int errors = engine::Check::content(checkObject);
    engine::Log::info(errors == 0 ? "All content is in order." : std::to_string(errors) + " errors in the content.");
    engine::Engine::quit(errors == 0 ? 0 : 1);
    return engine::Engine::run();
}

}  // namespace Kelmar::inline Hoardkeep
