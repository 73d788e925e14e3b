// A save of long ago, with something of everything in it, gives the player the same game today.

#include <gtest/gtest.h>

#include <boost/json/serialize.hpp>

#include "core/base64.h"
#include "core/json.h"
#include "engine/files.h"
#include "host/storage/asset_storage.h"
#include "online/server_controller.h"
#include "rules/flow/config_data_loader.h"
#include "rules/save/save_load_handler.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;
using engine::Engine;
using engine::Files;

namespace {

boost::json::object savedGame() {
    return parseJson(fromBase64(Files::read(engine::Paths::data() + "/data"))).as_object();
}

}  // namespace

TEST_F(RunningEngine, AGoldenSaveIsTheSameAfterItWasPlayedAndSavedAgain) {
    SchedulerFactory::use<SynchronizedScheduler>();
    TimeZone::set({});
    const auto tables = std::make_shared<WebStorage>(engine::Paths::streaming() + "/ConfigData");
    const auto loading = ConfigDataLoader::instance()->load(tables);
    ASSERT_TRUE(Engine::runUntil([&] { return loading->isCompleted(); }));
    WallClock::set(DateTime::of(2024, 5, 1, 12));  // the moment at which it was saved

    const std::string project = engine::Paths::content() + "/../../..";
    const std::string json = Files::read(project + "/tests/rules/save/golden_save.json");
    Files::writeSynced(engine::Paths::data() + "/data", toBase64(json));
    SaveLoadHandler::loadFromLocalData();
    SynchronizedTime::setInitialized(true);
    SaveLoadHandler::requestSaveGame(false);
    SaveLoadHandler::finishWriting();

    const boost::json::object golden = parseJson(json).as_object(), saved = savedGame();
    ASSERT_EQ(golden.size(), saved.size());
    for (auto before = golden.begin(), after = saved.begin(); before != golden.end(); ++before, ++after) {
        EXPECT_EQ(before->key(), after->key());
        EXPECT_EQ(serialize(before->value()), serialize(after->value())) << before->key();
    }
    TimeZone::followSystem();
}
