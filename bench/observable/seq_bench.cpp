/*
 * Measures lists that can be listened to against plain vectors: changing a list, following single
 * changes through a chain of filter, sort and map, and building such a chain anew. The sides work
 * on the same values but keep their own data, and only the sum of what listeners heard is shared.
 * Where lists change, each side has to go through the same sequence of changes, or the times could
 * not be compared.
 */
#include <algorithm>

#include "bench/beside.h"
#include "observable/seq/operators.h"

namespace TorqEngine {
namespace {

constexpr double bar = 3;

// A list written by hand that calls whoever wants to know.
struct HandList {
    using Change = std::function<void(int, int)>;
    using Update = std::function<void(int, int, int)>;

    void add(int value) {
        list.push_back(value);
        // Listeners are told the index of the new element, which is the size less one once it is
        // in.
        for (const auto& listener : added) listener(static_cast<int>(list.size()) - 1, value);
    }
    void update(int idx, int value) {
        const int old = std::exchange(list[idx], value);
        for (const auto& listener : updated) listener(idx, value, old);
    }
    void removeLast() {
        const int old = list.back();
        list.pop_back();
        // After the pop, the size is the index that the removed element had. The list must not be
        // empty.
        for (const auto& listener : removed) listener(static_cast<int>(list.size()), old);
    }

    std::vector<int> list;
    std::vector<Change> added, removed;
    std::vector<Update> updated;
};

void changingAList(benchmark::State& state) {
    constexpr int elements = 1000;
    long heard = 0;
    const auto change = [&heard](int idx, int value) { heard += idx + value; };
    const auto update = [&heard](int idx, int value, int old) { heard += idx + value + old; };

    const auto seq = make<MutableSeq<int>>();
    HandList byHand;
    std::vector<Ref<Registration>> listening;
    for (int i = 0; i < state.range(0); ++i) {
        listening.push_back(BulkChangeExtension::register_(*seq, change, change, update));
        byHand.added.push_back(change);
        byHand.removed.push_back(change);
        byHand.updated.push_back(update);
    }
    beside(
        state, bar, 3 * elements,
        [&] {
            for (int i = 0; i < elements; ++i) seq->add(i);
            for (int i = 0; i < elements; ++i) seq->update(i, i + 1);
            // Goes from the back, so no element has to move up, just as with removeLast on the
            // other side. The list is empty again for the next round.
            for (int i = elements; i-- > 0;) seq->removeAt(i);
        },
        [&] {
            for (int i = 0; i < elements; ++i) byHand.add(i);
            for (int i = 0; i < elements; ++i) byHand.update(i, i + 1);
            for (int i = elements; i-- > 0;) byHand.removeLast();
        });
    benchmark::DoNotOptimize(heard);
}
BENCHMARK(changingAList)->ArgName("listeners")->Arg(0)->Arg(3)->UseManualTime();

// Values without repetition, in no order.
std::vector<int> values(int count) {
    std::vector<int> all(count);
    // No value comes twice as long as the count is no multiple of the prime 7919. For 10,000 they
    // begin 0, 15838, 11676: all even and below twice the count.
    for (int i = 0; i < count; ++i) all[i] = static_cast<int>(i * 7919LL % count) * 2;
    return all;
}
// The values are even, so this lets half of them through: 11676 is shown, 15838 is not.
bool shown(int value) { return value % 4 == 0; }
int price(int value) { return value * 3; }

Ref<Seq<int>> chainOver(const Ref<MutableSeq<int>>& seq) {
    // The filter comes first, so only shown elements are sorted, and they are sorted by value
    // before map turns them into prices.
    return Observable::map(Observable::sortBy(Observable::filterBy(seq, shown), [](int value) { return value; }),
                           price);
}

// The elements that are shown, in order, with their prices.
struct HandChain {
    struct Row {
        int value;
        int price;
    };
    // Keeps the rows sorted by putting each new one where place says. Hidden values change
    // nothing, and no listener is called for them.
    void add(int value) {
        if (!shown(value)) return;
        const auto at = place(value);
        const int idx = static_cast<int>(at - rows.begin());
        rows.insert(at, {value, price(value)});
        for (const auto& listener : added) listener(idx, price(value));
    }
    void remove(int value) {
        if (!shown(value)) return;
        // The value must have been added before: place gives the first row that is not smaller,
        // and that is the right one only if the value is there.
        const auto at = place(value);
        const int idx = static_cast<int>(at - rows.begin());
        // The price is read before the erase, as the listeners are still to be told it.
        const int old = at->price;
        rows.erase(at);
        for (const auto& listener : removed) listener(idx, old);
    }
    std::vector<Row>::iterator place(int value) {
        // A binary search, which relies on the rows being sorted by value at all times.
        return std::lower_bound(rows.begin(), rows.end(), value,
                                [](const Row& row, int wanted) { return row.value < wanted; });
    }

    std::vector<Row> rows;
    std::vector<HandList::Change> added, removed;
};

void followingOneChange(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    constexpr int changes = 100;
    long heard = 0;
    const auto change = [&heard](int idx, int value) { heard += idx + value; };

    const auto seq = make<MutableSeq<int>>(values(count));
    const auto view = chainOver(seq);
    // Nothing is counted for updates, as HandChain has no such event: it tells a new place as a
    // removal and an addition.
    const auto listening = BulkChangeExtension::register_(*view, change, change, [](int, int, int) {});
    std::vector<int> list = values(count);
    HandChain byHand;
    // Filled before the listeners are attached, so the first elements are not heard.
    for (const int value : list) byHand.add(value);
    byHand.added.push_back(change);
    byHand.removed.push_back(change);

    // Each change gives one element another place; the next round puts them all back.
    int next = 0, nextByHand = 0;
    // 104729 is prime and shares no factor with either count, so every index comes up once in
    // count changes. The product outgrows an int after some 20,000 steps, hence the LL.
    const auto idxOf = [count](int i) { return static_cast<int>(i * 104729LL % count); };
    // Adding twice the count puts a value behind all the original ones, so none occurs twice. With
    // 10,000 elements 11676 becomes 31676. Both counts are even, so what is added divides by four
    // and a shown element stays shown.
    const auto other = [count](int value) { return value + 2 * count; };
    const auto start = values(count);
    beside(
        state, bar, changes,
        [&] {
            for (int i = 0; i < changes; ++i) {
                const int idx = idxOf(next++);
                // Switches between the two values: the first visit to an index moves the element
                // away, the second puts it back.
                seq->update(idx, seq->at(idx) == start[idx] ? other(start[idx]) : start[idx]);
            }
        },
        [&] {
            for (int i = 0; i < changes; ++i) {
                const int idx = idxOf(nextByHand++);
                const int value = list[idx] == start[idx] ? other(start[idx]) : start[idx];
                // The exchange stores the new value and hands the old one to remove, so the row
                // leaves its old place before it gets the new one.
                byHand.remove(std::exchange(list[idx], value));
                byHand.add(value);
            }
        });
    benchmark::DoNotOptimize(heard);
}
BENCHMARK(followingOneChange)->ArgName("elements")->Arg(10000)->Arg(100000)->UseManualTime();

void buildingAChain(benchmark::State& state) {
    const auto all = values(10000);
    const auto seq = make<MutableSeq<int>>(all);
    // Each round makes a new chain over the same list and asks for its count, so that there is a
    // result to use.
    beside(
        state, bar, 1, [&] { benchmark::DoNotOptimize(chainOver(seq)->count()); },
        [&] {
            std::vector<int> filtered;
            for (const int value : all)
                if (shown(value)) filtered.push_back(value);
            std::vector<HandChain::Row> rows;
            // The price stays 0 until the rows are sorted. Filter, sort and prices are separate
            // passes, in the order of the chain.
            for (const int value : filtered) rows.push_back({value, 0});
            std::sort(rows.begin(), rows.end(), [](const auto& a, const auto& b) { return a.value < b.value; });
            for (auto& row : rows) row.price = price(row.value);
            benchmark::DoNotOptimize(rows.data());
        });
}
BENCHMARK(buildingAChain)->UseManualTime();

}  // namespace
}  // namespace TorqEngine
