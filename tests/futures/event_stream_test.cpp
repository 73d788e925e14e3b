/*
 * Checks streams that pass on the values pushed into a generator, and what is derived from them:
 * mapped, filtered, grouped and joined streams, and futures that wait for a value. Handlers note
 * what they hear in one shared list, so its order shows which of them was called first. Handlers
 * of the source add up within a test, and some tests therefore call `dispose` or clear the list
 * before the next step.
 */
#include "futures/event_stream.h"

#include <gmock/gmock.h>

namespace TorqEngine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Streams : testing::Test {
    template <class T>
    Procedure<T> note(const std::string& name = {}) {
        return [this, name](const T& value) { told.push_back(name + toText(value)); };
    }
    void push(std::initializer_list<int> values) {
        for (const int value : values) source.push(value);
    }

    Generator<int> source;
    const Ref<EventStream<int>> stream = source.stream();
    std::vector<std::string> told;
};

TEST_F(Streams, HandlersComeAndGoBetweenTwoValues) {
    const auto late = note<int>("late ");
    stream->handle([&, once = false](int) mutable {
        // Added during the value 1, so it first hears 2. The flag keeps it from being added again
        // with each value.
        if (!std::exchange(once, true)) stream->handle(late);
    });
    stream->handle(note<int>("strong "));
    auto weak = stream->handleWeak(note<int>("weak "));
    push({1, 2});
    // The weak handler was added after the strong one and is still called before it.
    EXPECT_THAT(told, ElementsAre("weak 1", "strong 1", "weak 2", "strong 2", "late 2"));

    told.clear();
    weak = {};
    stream->handle(late);
    // "late" was already on the stream and has just been added a second time. One copy is taken
    // away here, so the 3 is heard once.
    stream->unhandle(late);
    push({3});
    EXPECT_THAT(told, ElementsAre("strong 3", "late 3"));

    told.clear();
    // Removes the handlers but leaves the stream usable: the 4 reaches nobody, and a handler added
    // later hears the 5.
    source.dispose();
    push({4});
    stream->handle(late);
    source.pushUnsafe(5);
    // The value is checked against the stream's type and not converted, so even a text that looks
    // like a number is refused.
    EXPECT_THROW(source.pushUnsafe("6"), TypeCastError);
    EXPECT_THAT(told, ElementsAre("late 5"));
}

TEST_F(Streams, ValuesChangeAndSortThemselvesOnTheirWay) {
    stream->map([](int value) { return value * 0.5; })->handle(note<double>("half "));
    stream->filter([](int value) { return value > 2; })->handle(note<int>("large "));
    push({1, 3});
    EXPECT_THAT(told, ElementsAre("half 0.5", "half 1.5", "large 3"));

    told.clear();
    source.dispose();
    stream->groupBy([](int value) { return value % 2 != 0; })
        ->handle([&](const KeyValuePairCV<bool, Ref<EventStream<int>>>& group) {
            told.push_back(group.key ? "odd" : "even");
            group.value->handle(note<int>(group.key ? "odd " : "even "));
        });
    push({1, 2, 3});
    // The group is handed out before the value that opened it, so a handler attached there misses
    // nothing. The 3 finds the odd group already open and is not announced again.
    EXPECT_THAT(told, ElementsAre("odd", "odd 1", "even", "even 2", "odd 3"));

    std::vector<std::vector<int>> groups;
    stream->grouped(3)->handle([&](const std::vector<int>& group) { groups.push_back(group); });
    push({1, 2, 3, 4, 5, 6, 7});
    // Seven values fill two groups of three. The 7 waits for two more and is not delivered.
    EXPECT_THAT(groups, ElementsAre(ElementsAre(1, 2, 3), ElementsAre(4, 5, 6)));
    EXPECT_THROW(stream->grouped(0), ArgumentError);
}

TEST_F(Streams, OneValueMayOpenAnotherStreamOrAFuture) {
    Generator<std::string> words;
    const Promise<int> later;
    stream->flatmap([&](int) { return words.stream(); })->handle(note<std::string>());
    stream
        ->flatmap(
            [&](int value) -> Ref<Future<int>> { return value == 1 ? later.future() : Future<>::failure<int>("none"); })
        ->handle(note<int>());
    words.push("early");
    push({1, 2});
    words.push("word");
    later.resolve(7);
    // The values 1 and 2 each opened the word stream, so "word" arrives twice, while "early" came
    // before either of them. Of the two futures the failed one adds nothing, and the other
    // delivers its 7 once it is resolved.
    EXPECT_THAT(told, ElementsAre("word", "word", "7"));

    told.clear();
    Generator<double> doubles;
    const auto joined = EventStream<>::join<double>(stream, {doubles.stream()});
    // The clean-up runs after the handlers of the value, although it is given before the first of
    // them is attached.
    EventStream<>::withCleanUp(joined, note<double>("clean "))->handle(note<double>());
    doubles.push(0.5);
    push({3});
    EXPECT_THAT(told, ElementsAre("0.5", "clean 0.5", "3", "clean 3"));
}

TEST_F(Streams, AwaitsTheNextValueThatFits) {
    push({1});
    // Waits for what comes from now on: the 1 pushed before is not seen, and the 8 after the first
    // match changes nothing.
    const auto next = EventStream<>::awaitMessage(stream);
    const auto large = EventStream<>::awaitMessageWithFilter(stream, [](int value) { return value > 5; });
    push({2});
    EXPECT_EQ(next->value(), 2);
    EXPECT_FALSE(large->isCompleted());
    push({7, 8});
    EXPECT_EQ(next->value(), 2);
    EXPECT_EQ(large->value(), 7);
}

TEST_F(Streams, FilteredHandlersEndWithTheirAction) {
    const auto odd = [](int value) { return value % 2 != 0; };
    const auto end = EventStream<>::handleWithFilter(stream, odd, note<int>());
    EventStream<>::handleWithFilter(stream, odd, note<int>("other "));
    RegistrationGroup group;
    EventStreamExtension::registerIntoGroup(stream, group, odd, note<int>("weak "));
    RegistrationGroupMap<std::string> groups;
    EventStreamExtension::registerIntoGroupMap(stream, groups, "shop", note<int>("shop "));
    push({1, 2});
    // The shop's handler has no filter and is the one that hears 2. The handlers held by the two
    // groups come before the strong ones, although they were added later.
    EXPECT_THAT(told, ElementsAre("weak 1", "shop 1", "1", "other 1", "shop 2"));
    told.clear();
    end();
    end();
    group.unregister();
    groups.unregister("shop");
    push({3});
    // `end` removes the handler it was returned for and may be called twice. The other handler has
    // the same filter and stays.
    EXPECT_THAT(told, ElementsAre("other 3"));
}

TEST_F(Streams, NobodyKeepsAStreamThatIsWaitedFor) {
    std::weak_ptr<EventStream<int>> gone;
    Ref<Future<int>> next;
    {
        Generator<int> other;
        gone = other.stream();
        next = EventStream<>::awaitMessage(other.stream());
    }
    // The waiting future is still held at this point, and it does not keep the stream alive.
    EXPECT_TRUE(gone.expired());
}

}  // namespace
}  // namespace TorqEngine
