// A save of long ago gives the player the same game today, and one with a damage all the rest of it.

#include "tests/rules/save/golden_save.h"

#include <gmock/gmock.h>

#include <set>

#include "core/base64.h"
#include "host/storage/asset_storage.h"
#include "online/server_controller.h"
#include "rules/config_data_loader.h"
#include "rules/flow/game_run.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/save_load_handler.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;
using engine::Engine;
using engine::Files;

namespace {

class GoldenSave : public RunningEngine {
protected:
    GoldenSave() {
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        TimeZone::set({});
        const auto tables = std::make_shared<WebStorage>(engine::Paths::streaming() + "/ConfigData");
        const auto loading = ConfigDataLoader::instance()->load(tables);
        EXPECT_TRUE(Engine::runUntil([&] { return loading->isCompleted(); }));
        WallClock::set(DateTime::of(2024, 5, 1, 12));  // the moment at which it was saved
    }
    ~GoldenSave() override { TimeZone::followSystem(); }

    static std::string file(const std::string& name) { return engine::Paths::data() + "/" + name; }
    // What the game makes of a save, and saves again.
    static boost::json::object played(const boost::json::value& save) {
        Files::writeSynced(file("data"), toBase64(serialize(save)));
        SaveLoadHandler::loadFromLocalData();
        SynchronizedTime::setInitialized(true);
        SaveLoadHandler::requestSaveGame(false);
        SaveLoadHandler::finishWriting();
        return saved();
    }
    static boost::json::object saved() { return parseJson(fromBase64(Files::read(file("data")))).as_object(); }

    const boost::json::value golden = parseJson(goldenSave());
};

class DamagedSave : public GoldenSave, public testing::WithParamInterface<Damage> {};

// Without what follows from the rest: a few lines for the player to read, where the cages are, how far the missions
// are, and the tier that the best dragon opens.
boost::json::object progress(const boost::json::value& save) {
    boost::json::object progress = save.as_object();
    progress.erase("StatisticDisplay");
    progress.erase("UnlockedAwaken");
    progress["MainMission"].as_object().erase("progressValue");
    for (auto& achievement : progress["Achievement"].as_array()) achievement.as_object().erase("progressValue");
    for (auto& elevator : progress["Elevators"].as_array()) elevator.as_object().erase("elevatorCurrentFloor");
    return progress;
}

// The records and values of a save that another one lacks.
std::vector<std::string> lost(const boost::json::object& before, const boost::json::object& after) {
    std::vector<std::string> all;
    for (const auto& [name, value] : before) {
        const auto& now = after.at(name);
        if (const auto* records = value.if_array()) {
            for (const auto& record : *records)
                if (std::ranges::find(now.as_array(), record) == now.as_array().end())
                    all.push_back(std::string(name) + " " + serialize(record));
        } else if (const auto* members = value.if_object()) {
            for (const auto& [key, member] : *members)
                if (const auto* left = now.as_object().if_contains(key); !left || *left != member)
                    all.push_back(std::string(name) + " " + std::string(key));
        } else if (now != value) {
            all.emplace_back(name);
        }
    }
    return all;
}

}  // namespace

TEST_F(GoldenSave, IsTheSameAfterItWasPlayedAndSavedAgain) {
    const boost::json::object now = played(golden);
    ASSERT_EQ(golden.as_object().size(), now.size());
    for (auto before = golden.as_object().begin(), after = now.begin(); after != now.end(); ++before, ++after) {
        EXPECT_EQ(before->key(), after->key());
        EXPECT_EQ(serialize(before->value()), serialize(after->value())) << before->key();
    }
}

TEST_F(GoldenSave, KeepsItsSubscriptionWhileTheServerTakesItsTime) {
    const std::string before = toBase64(serialize(golden));
    Files::writeSynced(file("data"), before);
    SaveLoadHandler::loadFromLocalData();
    AutoSaveController::instance()->init();
    GameRun::instance()->onUpdate.fire(100);  // a save is due
    AutoSaveController::instance()->pause();  // and the player leaves
    EXPECT_EQ(Files::read(file("data")), before);
    SynchronizedTime::setInitialized(true);
    AutoSaveController::instance()->pause();
    EXPECT_EQ(saved().at("Subscription"), golden.at("Subscription"));
}

TEST_P(DamagedSave, LosesThatAndNothingElse) {
    const Damage& how = GetParam();
    engine::Log::setFilter(engine::Log::Level::Exception);
    // Two different values of each kind
    std::map<std::string, std::set<std::string>> values;
    boost::json::value whole = golden;
    damage(whole, how, [&](const std::string& name, const boost::json::value& value) {
        if (values[name].size() < 2) values[name].insert(serialize(value));
        return false;
    });
    values.erase("Version");
    values.erase("TimeStamp");                // it would be another day, on which much begins anew
    values.erase("PackageRecord.currentId");  // an offer that no table knows ends, with all that belongs to it
    for (const auto& [name, chosen] : values) {
        for (const std::string& value : chosen) {
            SCOPED_TRACE(name + " " + value);
            // Only a text makes all of it unreadable.
            if (how.number.is_string()) Files::writeSynced(file("backup"), toBase64(serialize(golden)));
            boost::json::value damaged = golden;
            bool done = false;
            damage(damaged, how, [&, &name = name](const std::string& each, const boost::json::value& found) {
                return !done && each == name && serialize(found) == value && (done = true);
            });
            const auto missing = lost(progress(golden), progress(played(damaged)));
            EXPECT_LE(missing.size(), 1u) << testing::PrintToString(missing);
            for (const std::string& each : missing)
                EXPECT_EQ(each.substr(0, each.find(' ')), name.substr(0, name.find('.')));
            if (!how.number.is_string()) Files::remove(file("backup"));
        }
    }
}
INSTANTIATE_TEST_SUITE_P(OfWhichAValueIs, DamagedSave,
                         testing::Values(damages[0], damages[1], damages[2], damages[3], damages[4], unknownName),
                         [](const auto& info) { return info.param.name; });

TEST_F(GoldenSave, LosesNothingWhenAllOfItIsThereTwice) {
    boost::json::value twice = golden;
    for (auto& [name, value] : twice.as_object())
        if (auto* list = value.if_array()) {
            const auto copy = *list;
            list->insert(list->end(), copy.begin(), copy.end());
        }
    EXPECT_THAT(lost(progress(golden), progress(played(twice))), testing::IsEmpty());
}
