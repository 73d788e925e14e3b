/*
 * Measures adding, updating and removing every key of a map, with none or three listeners, against
 * a plain hash map that calls its listeners itself. Both sides get the same keys in the same order
 * and the same listeners. A round starts and ends with an empty map, so rounds can follow each
 * other in any number. The listeners add to one shared sum, which is handed to the library at the
 * end so that their work is not optimized away.
 */
#include <string>
#include <unordered_map>

#include "bench/beside.h"
#include "observable/bulk_change_extension.h"
#include "observable/map/filtered_map.h"
#include "observable/map/mutable_map.h"

namespace TorqEngine {
namespace {

constexpr double bar = 3;

// A hash map written by hand that calls whoever wants to know.
template <class K>
struct HandMap {
    using Change = std::function<void(const K&, int)>;
    using Update = std::function<void(const K&, int, int)>;

    void add(const K& key, int value) {
        entries.emplace(key, value);
        for (const auto& listener : added) listener(key, value);
    }
    void update(const K& key, int value) {
        // The key has to be there, or at throws. The exchange gives back the old value that the
        // listeners are told.
        const int old = std::exchange(entries.at(key), value);
        for (const auto& listener : updated) listener(key, value, old);
    }
    void remove(const K& key) {
        const auto entry = entries.find(key);
        // Read before the erase, which makes the iterator invalid. The key must be present, since
        // the result of find is used as it is.
        const int old = entry->second;
        entries.erase(entry);
        for (const auto& listener : removed) listener(key, old);
    }

    std::unordered_map<K, int> entries;
    std::vector<Change> added, removed;
    std::vector<Update> updated;
};

// Each way of changing a map, once for every key in turn.
enum Change { adding, updating, removing };

template <class K>
void changingAMap(benchmark::State& state, const std::vector<K>& keys) {
    long heard = 0;
    const auto change = [&heard](const K&, int value) { heard += value; };
    // For each key a listener hears 1 when it is added, 2 - 1 when updated and 2 when removed, so
    // 4 in a round.
    const auto update = [&heard](const K&, int value, int old) { heard += value - old; };

    const auto map = make<MutableMap<K, int>>();
    HandMap<K> byHand;
    std::vector<Ref<Registration>> listening;
    for (int i = 0; i < state.range(0); ++i) {
        listening.push_back(BulkChangeExtension::register_(*map, change, change, update));
        byHand.added.push_back(change);
        byHand.removed.push_back(change);
        byHand.updated.push_back(update);
    }
    // Takes either map, since both have the same three methods.
    const auto round = [&keys](auto& map) {
        for (const K& key : keys) map.add(key, 1);
        for (const K& key : keys) map.update(key, 2);
        for (const K& key : keys) map.remove(key);
    };
    beside(
        state, bar, 3 * static_cast<int>(keys.size()), [&] { round(*map); }, [&] { round(byHand); });
    benchmark::DoNotOptimize(heard);
}

void changingAMapByNumber(benchmark::State& state) {
    std::vector<int> keys(1000);
    // 7919 shares no factor with 1,000, so each number comes exactly once, but out of order: 0,
    // 919, 838 and so on.
    for (int i = 0; i < 1000; ++i) keys[i] = i * 7919 % 1000;
    changingAMap(state, keys);
}
BENCHMARK(changingAMapByNumber)->ArgName("listeners")->Arg(0)->Arg(3)->UseManualTime();

void changingAMapByName(benchmark::State& state) {
    std::vector<std::string> keys;
    // The same order as with numbers, so the two benchmarks differ in the type of the key.
    for (int i = 0; i < 1000; ++i) keys.push_back("item" + std::to_string(i * 7919 % 1000));
    changingAMap(state, keys);
}
BENCHMARK(changingAMapByName)->ArgName("listeners")->Arg(0)->Arg(3)->UseManualTime();

}  // namespace
}  // namespace TorqEngine
