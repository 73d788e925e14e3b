// Documents beside Boost.JSON itself, tables, and waiting timers.

#include <boost/json.hpp>

#include "bench/beside.h"
#include "bench/running_engine.h"
#include "core/ordered_map.h"
#include "host/json_util.h"
#include "host/schedule/scheduler.h"
#include "host/tables/config_info.h"

namespace {

using namespace TorqEngine;

// What a save is made of.
struct DragonRecord {
    std::string id, name;
    int level = 0, awaken = 0;
    BigInt money;
    std::vector<int> talents;
    DateTime bornAt;
    bool favourite = false;
};
// Boost.Describe knows just the members named here. A new field has to be added to this list too,
// or code that goes by the description will not see it.
BOOST_DESCRIBE_STRUCT(DragonRecord, (), (id, name, level, awaken, money, talents, bornAt, favourite))
struct Profile {
    OrderedMap<std::string, DragonRecord> dragons;
};
BOOST_DESCRIBE_STRUCT(Profile, (), (dragons))

const Profile& profile() {
    // Made once, at the first call, and shared by decode and encode. The reference stays valid
    // until the program ends.
    static const Profile made = [] {
        Profile all;
        for (int i = 0; i < 12000; ++i) {
            const std::string id = "dragon_" + std::to_string(i);
            // Number 201, for example, gets the id dragon_201, level 1, awaken 1, the talents 201
            // to 203 and the hour 9, and is no favourite. The money soon outgrows 32 bits.
            all.dragons.set(id, {id,
                                 "Ember the " + std::to_string(i) + "th",
                                 i % 200,
                                 i % 5,
                                 BigInt(i) * 1000000007,
                                 {i, i + 1, i + 2},
                                 DateTime::of(2024, 5, 1, i % 24),
                                 i % 7 == 0});
        }
        return all;
    }();
    return made;
}
// Written by our own serializer, so both sides read the same text.
const std::string& document() {
    static const std::string text = Kelmar::JsonUtil::serialize(profile());
    return text;
}

void decode(benchmark::State& state) {
    // The unmeasured first round of beside also builds the document if nobody has asked for it
    // yet. Boost stops at its tree, while ours goes on to a filled Profile, hence a bar above 1.
    beside(
        state, 2.5, 1, [] { benchmark::DoNotOptimize(Kelmar::JsonUtil::deserialize<Profile>(document())); },
        [] { benchmark::DoNotOptimize(boost::json::parse(document())); });
    state.SetBytesProcessed(state.iterations() * static_cast<std::int64_t>(document().size()));
}

void encode(benchmark::State& state) {
    // The tree is parsed ahead of the rounds, so the other side is measured on writing alone, with
    // the same content as ours.
    const auto tree = boost::json::parse(document());
    beside(
        state, 2.5, 1, [] { benchmark::DoNotOptimize(Kelmar::JsonUtil::serialize(profile())); },
        [&] { benchmark::DoNotOptimize(boost::json::serialize(tree)); });
    state.SetBytesProcessed(state.iterations() * static_cast<std::int64_t>(document().size()));
}

struct PriceInfo {
    int level = 0;
    BigInt price;
    float seconds = 0;
    std::string sprite;
};
BOOST_DESCRIBE_STRUCT(PriceInfo, (), (level, price, seconds, sprite))
struct PriceInfoManager : ExcelConfigInfoManager<int, Ref<PriceInfo>, PriceInfoManager> {
    // The level is the key of a row. Prices gives each row another level, so the 10,000 rows stay
    // apart.
    PriceInfoManager() : ExcelConfigInfoManager([](const Ref<PriceInfo>& row) { return row->level; }) {}
    std::string dataPrefix() const override { return "PriceInfo"; }
};
// A storage in memory: whatever is asked for, it answers at once with the same table, so no disk
// is in the measured time.
struct Prices : IAssetStorage {
    Prices() {
        for (int i = 0; i < 10000; ++i)
            text += (i ? ",\n" : "[") +
                    fmt::format(R"({{"level": {}, "price": "{}000000000000", "seconds": 1.5, "sprite": "egg_{}"}})", i,
                                i, i);
        text += "]";
    }
    FileFuture getContent(const std::string&, const std::string&) override {
        return FutureWithProgress<>::success(FileBytes(text));
    }
    void addContent(const std::string&, const std::string&, std::string_view, bool) override {}
    bool exists(const std::string&, const std::string&) const override { return true; }
    std::string text;
};

void loadTable(benchmark::State& state) {
    const auto prices = std::make_shared<Prices>();
    for (auto _ : state) {
        // A new table for each iteration, so that each one loads from nothing. Its construction is
        // measured as well.
        PriceInfoManager table;
        table.loadConfig(prices);
        // A load that loses rows would look fast, so it ends the benchmark with an error instead.
        if (table.allValues().size() != 10000) return state.SkipWithError("rows are missing");
    }
}

// A frame of 10,000 waiting timers beside one of 100. In both 100 are due and wait anew.
void waitingTimers(benchmark::State& state) {
    const RunningEngine running;
    const auto with = [](int waiting) {
        auto scheduler = make<TorqStage::Scheduler>();
        // Due so late that they only wait during the run. At this size a float can still tell
        // neighbouring times apart.
        for (int i = 0; i < waiting; ++i) scheduler->addFrameTimeSchedule(1e6f + static_cast<float>(i), [] {});
        for (int i = 0; i < 100; ++i) scheduler->addRepeatedFrameNumberSchedule(1, 1, [] {});
        // Both schedulers start disabled; prepare enables one and disables the other, then lets a
        // frame pass before the measured twenty.
        scheduler->setEnabled(false);
        return scheduler;
    };
    const auto many = with(10000), few = with(100);
    const auto frames = [] {
        for (int i = 0; i < 20; ++i) engine::Engine::step();
    };
    beside(state, 1.3, 20, frames, frames, [&](bool all) {
        many->setEnabled(all);
        few->setEnabled(!all);
        engine::Engine::step();
    });
}

BENCHMARK(decode)->Name("Json/Decode")->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(encode)->Name("Json/Encode")->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(loadTable)->Name("Table/Load10000Rows")->Unit(benchmark::kMillisecond);
BENCHMARK(waitingTimers)->Name("Timers/Waiting")->UseManualTime();

}  // namespace
