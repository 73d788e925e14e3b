/*
 * Checks the object pools and the list pool through what they hand out, how many objects they
 * count and which callbacks they run. The fixture writes makings and callbacks into one list, so a
 * test can compare their order as well as their number. The log is captured beside it, because
 * some mistakes are logged and not thrown.
 */
#include "core/pools/object_pool.h"

#include <gmock/gmock.h>

#include <thread>

#include "core/pools/list_pool.h"
#include "tests/core/log_capture.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Carries its own flag for being in a pool, which is how a monitored pool can notice an object
// pushed twice.
struct Coin : Object, IMonitoredPoolObject {
    void clear() override { ++cleared; }
    bool inPool() const override { return pooled; }
    void setInPool(bool inPool) override { pooled = inPool; }

    int cleared = 0;
    bool pooled = false;
};

// The callbacks keep the fixture's address, so the pools are locals of the tests and end before it
// does.
struct ObjectPoolTest : testing::Test {
    // Gives a callback that ignores its object and notes the word, kept as a copy.
    Procedure<Ref<Coin>> tell(std::string what) {
        return [this, what](const Ref<Coin>&) { told.push_back(what); };
    }
    Function<Ref<Coin>> mint = [this] {
        told.push_back("made");
        return make<Coin>();
    };

    LogCapture log;
    std::vector<std::string> told;
};

// Preloading makes an object and puts it away before it makes the next. After that, the object
// pushed last is popped first.
TEST_F(ObjectPoolTest, HandsOutWhatCameBackLast) {
    const auto pool = make<ObjectPool<Ref<Coin>>>(mint, tell("put away"), tell("taken"), tell("released"), 2);
    EXPECT_THAT(told, ElementsAre("made", "put away", "made", "put away"));
    EXPECT_EQ(pool->count(), 2);

    const Ref<Coin> first = pool->pop();
    pool->push(first);
    EXPECT_EQ(pool->pop(), first);
    pool->pop();
    told.clear();
    // Both preloaded coins are out by now, so this pop has to make a third.
    pool->pop();
    EXPECT_THAT(told, ElementsAre("made", "taken"));
    EXPECT_EQ(pool->generatedNum(), 3);

    told.clear();
    pool->push(nullptr);
    pool->preload(3);  // three are out already
    EXPECT_THAT(told, IsEmpty());
    // The number covers objects that are out as well: 5 less the 3 already out leaves 2 to make.
    pool->preload(5);
    EXPECT_EQ(pool->count(), 2);

    told.clear();
    pool->flush();
    EXPECT_THAT(told, ElementsAre("released", "released"));
    // Flushing sets the count of made objects back to 0, although three coins are still out.
    EXPECT_EQ(pool->generatedNum(), 0);
    pool->push(first);
    pool->dispose();
    // A count of -1 marks a disposed pool. A push then stores nothing, while a pop throws.
    EXPECT_EQ(pool->generatedNum(), -1);
    pool->push(first);
    EXPECT_EQ(log.lines.size(), 1u);
    EXPECT_EQ(pool->count(), 0);
    EXPECT_THROW(pool->pop(), InvalidOperationError);
}

// The limit is checked after the put-away callback: second is put away first, then released
// because first fills the only place.
TEST_F(ObjectPoolTest, KeepsNoMoreThanItMay) {
    const auto pool = make<ObjectPool<Ref<Coin>>>(mint, tell("put away"), nullptr, tell("released"), 0);
    pool->keepAtMost(1);
    const Ref<Coin> first = pool->pop(), second = pool->pop();
    told.clear();
    pool->push(first);
    pool->push(second);
    EXPECT_THAT(told, ElementsAre("put away", "put away", "released"));
    EXPECT_EQ(pool->pop(), first);
    // Here first is out and second no longer counts since its release, so 4 - 1 = 3 are made, past
    // the limit of 1.
    pool->preload(4);  // whoever wants more ahead gets them
    EXPECT_EQ(pool->count(), 3);
}

// The callback's error reaches the log and not the caller of push, and the object is not stored.
TEST_F(ObjectPoolTest, AnObjectThatCannotBePutAwayIsDropped) {
    const auto pool = make<ObjectPool<Ref<Coin>>>(
        mint, [](const Ref<Coin>&) { throw Error("stuck"); }, nullptr, nullptr, 0);
    pool->push(make<Coin>());
    EXPECT_THAT(log.take(), ElementsAre("!stuck"));
    EXPECT_EQ(pool->count(), 0);
}

// Through the untyped interface the type is checked at run time: an Egg is an Object but no Coin.
// A null is passed over, so the next pop still gives the coin.
TEST_F(ObjectPoolTest, TakesBackWhatComesWithoutAType) {
    const Ref<IObjectPool<>> pool = make<ObjectPool<Ref<Coin>>>(mint);
    const Ref<Coin> coin = make<Coin>();
    pool->pushUnsafe(coin);
    pool->pushUnsafe(nullptr);
    EXPECT_EQ(pool->popUnsafe(), coin);
    struct Egg : Object {};
    EXPECT_THROW(pool->pushUnsafe(make<Egg>()), TypeCastError);
}

TEST_F(ObjectPoolTest, AMonitoredPoolTellsOfObjectsThatAreInItTwice) {
    const auto pool = make<MonitoredCtorObjectPool<Coin>>(1);
    const Ref<Coin> coin = pool->pop();
    pool->push(coin);
    EXPECT_THAT(log.take(), IsEmpty());
    pool->push(coin);
    EXPECT_THAT(log.take(), ElementsAre("Error! Object is already in pool! " + typeName<Coin>()));
    // Two pops give one line: the first finds the flag set and clears it, the second gets an
    // object whose flag is off.
    pool->pop();
    pool->pop();
    EXPECT_THAT(log.take(), ElementsAre("Error! Object is not in pool! " + typeName<Coin>()));
}

// Nobody holds the popped coins here; the pool's own list keeps both until the flush.
TEST_F(ObjectPoolTest, AKeepAlivePoolHoldsWhatIsOutToo) {
    const auto pool = make<KeepAlivePool<Ref<Coin>>>(mint, nullptr, 1);
    pool->pop();
    pool->pop();
    EXPECT_EQ(pool->items().size(), 2u);
    pool->flush();
    EXPECT_THAT(pool->items(), IsEmpty());
}

TEST_F(ObjectPoolTest, ABulkOperationPutsNothingAwayBeforeItsEnd) {
    BulkObjectPool<Ref<Coin>> pool(mint, tell("put away"), tell("taken"), tell("released"), 0);
    const Ref<Coin> coin = pool.pop();
    pool.beginBulkOp();
    told.clear();
    pool.push(coin);
    EXPECT_EQ(pool.pop(), coin);
    EXPECT_THAT(told, ElementsAre("taken"));
    pool.push(coin);
    // Finishing runs two callbacks on the waiting coin, which adds the second "taken" and the one
    // "put away".
    pool.finishBulkOp();
    EXPECT_THAT(told, ElementsAre("taken", "taken", "put away"));
    EXPECT_EQ(pool.pop(), coin);
}

TEST_F(ObjectPoolTest, AThreadSafePoolCallsBackToo) {
    // The callbacks here are for taking and releasing; there is none for putting away, so the push
    // leaves no word.
    const auto pool = make<ThreadSafeObjectPool<Ref<Coin>>>(mint, tell("taken"), tell("released"), 1);
    pool->push(pool->pop());
    pool->dispose();
    EXPECT_THAT(told, ElementsAre("made", "taken", "released"));
}

TEST_F(ObjectPoolTest, ManyThreadsShareOnePool) {
    // This maker touches nothing shared, whereas mint would write to told from several threads.
    const auto pool = make<ThreadSafeObjectPool<Ref<Coin>>>([] { return make<Coin>(); }, 2);
    EXPECT_EQ(pool->count(), 2);
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int j = 0; j < 500; ++j) pool->push(pool->pop());
        });
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(pool->count(), pool->generatedNum());
    // Each of the four threads holds at most one coin at a time, so no more than four are ever
    // needed.
    EXPECT_LE(pool->count(), 4);
}

TEST(ListPool, FindsAListWithEnoughRoomAmongTheLastEight) {
    const auto listOf = [](std::size_t capacity) {
        std::vector<int> list;
        list.reserve(capacity);
        return list;
    };
    using Lists = ListPool<int>;
    for (const std::size_t capacity : {16u, 4u, 2u}) Lists::release(listOf(capacity));
    // The search goes back from the end past 2 and 4, which are too small for 8. Without a wish
    // the last list is taken.
    EXPECT_EQ(Lists::claim(8).capacity(), 16u);
    EXPECT_EQ(Lists::claim().capacity(), 2u);
    EXPECT_EQ(Lists::getSize(), 1);
    Lists::clear();

    // The eighth from the end grows, and the last one takes its place.
    for (std::size_t capacity = 1; capacity <= 10; ++capacity) Lists::release(listOf(capacity));
    // The last eight have room for 3 to 10, so none fits 20. The list of 3 grows, and the one of
    // 10 moves into its place between 2 and 4.
    EXPECT_EQ(Lists::claim(20).capacity(), 20u);
    std::vector<std::size_t> left;
    while (Lists::getSize() > 0) left.push_back(Lists::claim().capacity());
    EXPECT_THAT(left, ElementsAre(9, 8, 7, 6, 5, 4, 10, 2, 1));

    // The pool is empty before this, so the claim gets this very list back, without its elements.
    Lists::release({1, 2, 3});
    EXPECT_THAT(Lists::claim(), IsEmpty());
}

}  // namespace
}  // namespace TorqEngine
