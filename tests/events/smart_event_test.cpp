/*
 * Pins down the rules of an event that may be changed, fired again, cleared or destroyed by its
 * own listeners while it fires. The first fixture collects what listeners heard and what was
 * logged, so one comparison shows both who was called and in which order. The lifetime tests count
 * destructor calls and shared references instead, to show who keeps whom alive. In them a
 * subscription's handle holds the event's owner, and ending the subscription lets go of it.
 */
#include "events/smart_event.h"

#include <gmock/gmock.h>

#include <thread>

#include "tests/core/log_capture.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr auto queued = "Registration during event firing - Queuing Registration";
// The value of the inner fire follows this text in the log, so the tests append it themselves.
constexpr auto recursive = "WARNING: Recursive call of SmartEvent.fire() is not recommended - Value: ";

struct SmartEventTest : testing::Test {
    // A listener that tells its name and what it heard.
    Procedure<int> tell(std::string name) {
        return [this, name](int value) { heard.push_back(name + std::to_string(value)); };
    }
    std::vector<std::string> fire(int value) {
        event.fire(value);
        // Empties the record with each call, so an expectation sees just the values of its own
        // fire and of those that waited for it.
        return std::exchange(heard, {});
    }

    LogCapture log;
    std::vector<std::string> heard;
    SmartEvent<int> event;
};

TEST_F(SmartEventTest, CallsThoseWhoHoldTheirHandlesInTheirOrder) {
    event.fire(0);
    auto a = event.register_(tell("a"));
    auto b = event.register_(tell("b"));
    const auto c = event.register_(tell("c"));
    // An absent callback is accepted here and passed over when the event fires.
    const auto silent = event.register_(nullptr);
    EXPECT_THAT(fire(1), ElementsAre("a1", "b1", "c1"));
    b->unregister();
    // Ending a subscription twice does no harm, nor does ending one that `clear` has already
    // removed, as with "c" below.
    b->unregister();
    EXPECT_THAT(fire(2), ElementsAre("a2", "c2"));
    // Dropping the last handle ends the subscription just as `unregister` does.
    a.reset();
    EXPECT_THAT(fire(3), ElementsAre("c3"));
    event.clear();
    c->unregister();
    EXPECT_THAT(fire(4), IsEmpty());
    const auto d = event.register_(tell("d"));
    EXPECT_THAT(fire(5), ElementsAre("d5"));
    EXPECT_THAT(log.lines, IsEmpty());
}

TEST_F(SmartEventTest, AListenerEndedByAnEarlierOneIsNotCalled) {
    Ref<Registration> second;
    // The walk has already begun when the second listener loses its handle, so it must look at
    // each subscription again before the call. The third is still reached.
    const auto first = event.register_([&](int) { second.reset(); });
    second = event.register_(tell("second"));
    const auto third = event.register_(tell("third"));
    EXPECT_THAT(fire(1), ElementsAre("third1"));
}

TEST_F(SmartEventTest, WhatIsAskedInMidFireWaitsForItsEnd) {
    std::vector<Ref<Registration>> late;
    const auto a = event.register_([&](int value) {
        heard.push_back("a" + std::to_string(value));
        if (value != 1) return;
        late.push_back(event.register_(tell("early")));
        // This fire is put off until "b" has heard 1. "early" was registered before it and hears
        // 5; "late" came after it and first hears the 2 of the next fire, although both were
        // queued during the same walk.
        event.fire(5);
        late.push_back(event.register_(tell("late")));
    });
    const auto b = event.register_(tell("b"));
    EXPECT_THAT(fire(1), ElementsAre("a1", "b1", "a5", "b5", "early5"));
    EXPECT_THAT(log.take(), ElementsAre(queued, recursive + std::string("5"), queued));
    EXPECT_THAT(fire(2), ElementsAre("a2", "b2", "early2", "late2"));
}

TEST_F(SmartEventTest, ClearingInMidFireEndsTheWalkAndWhatWaits) {
    Ref<Registration> late;
    const auto a = event.register_([&](int value) {
        late = event.register_(tell("late"));
        event.fire(value + 1);
        // Three things are dropped at once: the rest of the walk, so "b" does not hear 1; the
        // waiting fire, so "cleared" is noted once; and the queued registration, so the next fire
        // meets nobody.
        event.clear();
        heard.push_back("cleared");
    });
    const auto b = event.register_(tell("b"));
    EXPECT_THAT(fire(1), ElementsAre("cleared"));
    EXPECT_THAT(fire(2), IsEmpty());
}

TEST_F(SmartEventTest, OneFailureIsThrownUnchangedAfterEverybodyWasCalled) {
    const auto a = event.register_([&](int value) {
        // Since "b" throws on 1, the 9 stays in the queue even after `fire` has thrown. The fire
        // of 2 goes through without a failure, and the 9 follows it: "c2", then "c9".
        if (value == 1) event.fire(9);  // waits for a fire without failures
    });
    const auto b = event.register_([](int value) {
        if (value == 1) throw ArgumentError("broken");
    });
    const auto c = event.register_(tell("c"));
    // A lone failure keeps its own type instead of being wrapped in an EventFireException, and "c"
    // is still called before it is thrown.
    EXPECT_THROW(event.fire(1), ArgumentError);
    EXPECT_THAT(log.take(), ElementsAre(recursive + std::string("9")));
    EXPECT_THAT(heard, ElementsAre("c1"));
    heard.clear();
    EXPECT_THAT(fire(2), ElementsAre("c2", "c9"));
}

TEST_F(SmartEventTest, AListenerThatReplacesItselfAndFailsIsReplaced) {
    Ref<Registration> handle;
    handle = event.register_([&](int) {
        // The assignment ends the running subscription and queues its successor. The queued
        // registration has to be taken in although the listener then throws, or the next fire
        // would reach nobody.
        handle = event.register_(tell("next"));
        throw Error("late");
    });
    EXPECT_THROW(event.fire(1), Error);
    EXPECT_THAT(fire(2), ElementsAre("next2"));
}

TEST_F(SmartEventTest, WhoJoinedAfterAFireThatStillWaitsDoesNotHearIt) {
    Ref<Registration> before, after;
    const auto asking = event.register_([&](int value) {
        if (value != 1) return;
        before = event.register_(tell("before"));
        event.fire(9);
        after = event.register_(tell("after"));
        throw Error("so the fire waits on");
    });
    EXPECT_THROW(event.fire(1), Error);
    // The failure leaves the 9 waiting. By the time 2 is fired both newcomers are in the list and
    // hear it, but the 9 was asked for before "after" joined, so it goes to "before" alone.
    EXPECT_THAT(fire(2), ElementsAre("before2", "after2", "before9"));
}

TEST_F(SmartEventTest, WhatAnEndingListenerFiresWaitsWhereAnotherHasFailed) {
    struct Farewell {
        explicit Farewell(SmartEvent<int>& event) : event(event) {}
        // Fires from a destructor, that is, at the moment the event lets go of the callback that
        // holds it.
        ~Farewell() { event.fire(9); }
        SmartEvent<int>& event;
    };
    Ref<Registration> ending;
    const auto failing = event.register_([&](int value) {
        ending.reset();
        heard.push_back("failing" + std::to_string(value));
        if (value != 2) throw Error("always");
    });
    // Shared, so that copies of the callback hold one Farewell and it fires once.
    ending = event.register_([farewell = std::make_shared<Farewell>(event)](int) {});
    EXPECT_THROW(event.fire(1), Error);
    heard.clear();
    // The 9 from the destructor was held back by the failure on 1. Here 2 passes, the 9 is then
    // delivered, and the listener throws on that.
    EXPECT_THROW(event.fire(2), Error);
    EXPECT_THAT(heard, ElementsAre("failing2", "failing9"));
}

TEST_F(SmartEventTest, ALongRowOfFiresThatWaitNeedsNoStack) {
    LogCapture quiet;
    int counted = 0;
    const auto counting = event.register_([&](int value) {
        ++counted;
        // Each inner fire is queued and runs after the current one has returned, so the stack
        // stays flat. Nested calls would go 100'000 deep. The values run from 100'000 down to 0,
        // which makes 100'001 calls.
        if (value > 0) event.fire(value - 1);
    });
    event.fire(100'000);
    EXPECT_EQ(counted, 100'001);
}

TEST_F(SmartEventTest, SeveralFailuresAreReportedAndThrownTogether) {
    const auto a = event.register_([](int) { throw ArgumentError("first"); });
    const auto b = event.register_([](int) { throw std::runtime_error("second"); });
    try {
        event.fire(1);
        FAIL();
    } catch (const EventFireException& error) {
        // From two failures on they are gathered in the order of the listeners, and each keeps its
        // type. Both have also been written to the log by the time the caller catches them.
        ASSERT_EQ(error.exceptions.size(), 2u);
        EXPECT_TRUE(error.exceptions[0].as<ArgumentError>());
        EXPECT_EQ(error.message(),
                  "[EventFireException: exceptions:\nTorqEngine.ArgumentError: first\nstd.runtime_error: second]");
    }
    EXPECT_THAT(log.take(),
                ElementsAre("TorqEngine.ArgumentError: first", "!first", "std.runtime_error: second", "!second"));
}

TEST_F(SmartEventTest, AOnceListenerStaysUntilItSucceeds) {
    int calls = 0;
    const auto once = event.registerOnce([&](int value) {
        ++calls;
        event.fire(value);
        if (value == 1) throw Error("not yet");
    });
    EXPECT_THROW(event.fire(1), Error);
    // The failed listener is still subscribed and its inner fire still waits; both must go before
    // the second half counts its calls.
    event.clear();

    calls = 0;
    const auto again = event.registerOnce([&](int) {
        ++calls;
        // The listener has ended by the time this waiting fire is delivered, so the 7 does not
        // call it again and the count stays at 1.
        event.fire(7);
    });
    event.fire(2);
    event.fire(3);
    EXPECT_EQ(calls, 1);
}

TEST_F(SmartEventTest, AFailedOnceListenerIsCalledAgain) {
    int calls = 0;
    const auto once = event.registerOnce([&](int) {
        if (++calls == 1) throw Error("not yet");
    });
    EXPECT_THROW(event.fire(1), Error);
    event.fire(2);
    event.fire(3);
    // The first call fails and leaves the listener in place, the second succeeds and ends it, and
    // the third fire finds it gone.
    EXPECT_EQ(calls, 2);
}

TEST(SmartEvent, EveryNumberOfArgumentsFollowsTheSameRules) {
    SmartEvent<> none;
    SmartEvent<int, std::string> two;
    SmartEvent<int, int, int> three;
    std::string heard;
    const auto a = none.register_([&] { heard += "none;"; });
    const auto b =
        two.register_([&](int key, const std::string& value) { heard += std::to_string(key) + value + ";"; });
    const auto c =
        three.register_([&](int key, int now, int before) { heard += std::to_string(key * 100 + now * 10 + before); });
    none.fire();
    two.fire(1, "x");
    three.fire(1, 2, 3);
    EXPECT_EQ(heard, "none;1x;123");

    // An absent callback is only noticed where there are two arguments or more.
    const auto nobody = two.register_(nullptr);
    EXPECT_THROW(two.fire(2, "y"), NullReferenceError);
}

struct Offer : Object {
    explicit Offer(int price) : price(price) {}
    // The test does not call this itself. The price of 5 it expects needs a copy of the offer,
    // taken when the fire is queued.
    Ref<Offer> clone() const { return make<Offer>(price); }
    int price;
};

TEST(SmartEvent, AFireThatWaitsCarriesItsValuesAsTheyWere) {
    const LogCapture log;
    SmartEvent<Ref<Offer>, std::string> event;
    const auto offer = make<Offer>(5);
    std::string text = "before", heard;
    const auto handle = event.register_([&](const Ref<Offer>& told, const std::string& name) {
        heard += name + std::to_string(told->price) + ";";
        if (name != "first") return;
        // Queued with the price 5 and the text "before". Both are changed before it is delivered,
        // and the listener still hears "before5".
        event.fire(offer, text);
        offer->price = 6;
        text = "after";
    });
    event.fire(offer, "first");
    EXPECT_EQ(heard, "first5;before5;");
}

// A list of eggs, and a view that follows it: the two sides of every subscription.
struct Source : Object {
    ~Source() override { ++ended; }
    // Names the source as the event's owner, so that a subscription's handle keeps the source
    // alive.
    SmartEvent<int> changed{this};
    static inline int ended = 0;
};
struct View : Object {
    explicit View(Ref<Source> source) : source(std::move(source)) {}
    ~View() override { ++ended; }
    // The tests count on this having run by the time `make` returns, as they do not call it
    // themselves.
    void init() { handle = source->changed.register_(bind(this, &View::onChanged)); }
    void onChanged(int value) {
        seen = value;
        // Takes away the last outside reference in the middle of the view's own method. The lines
        // after it still use the members, so the firing event has to hold the view until the call
        // is over.
        if (value == 13) *keeper = nullptr;
        if (value == 13) seen = 14;  // still there
        told.fire(value);
    }

    Ref<Source> source;
    int seen = 0;
    Ref<View>* keeper = nullptr;
    SmartEvent<int> told{this};
    Ref<Registration> handle;
    static inline int ended = 0;
};

struct LifetimeTest : testing::Test {
    LifetimeTest() { Source::ended = View::ended = 0; }
};

TEST_F(LifetimeTest, AViewHeldOnlyByAListenersHandleFollowsItsSource) {
    int heard = 0;
    Ref<Registration> handle;
    Ref<Source> source = make<Source>();
    {
        const auto view = make<View>(source);
        // The listener's handle holds the view, as owner of `told`, and the view holds the source.
        // The view's own variable ends with the block, so this one handle carries the whole chain,
        // and dropping it later ends both objects.
        handle = view->told.register_([&](int value) { heard = value; });
    }
    source->changed.fire(3);
    EXPECT_EQ(heard, 3);
    EXPECT_EQ(View::ended, 0);

    source.reset();
    EXPECT_EQ(Source::ended, 0);  // the view still listens to it
    handle.reset();
    EXPECT_EQ(View::ended + Source::ended, 2);
}

TEST_F(LifetimeTest, AnEndedSubscriptionKeepsNothingAlive) {
    Ref<Source> source = make<Source>();
    const auto first = source->changed.register_([](int) {});
    const auto second = source->changed.register_([](int) {});
    first->unregister();
    source->changed.clear();
    source.reset();
    // Both handles are still in scope here. One was ended by `unregister` and the other by
    // `clear`, and neither holds the source any longer.
    EXPECT_EQ(Source::ended, 1);
}

TEST_F(LifetimeTest, AHandlerMayDropItsOwnViewAndTheSourceInMidFire) {
    Ref<View> view = make<View>(make<Source>());
    view->keeper = &view;
    SmartEvent<int>& changed = view->source->changed;  // nobody else holds the source
    // The listener drops the view, and with it the source whose event is firing. Both must last
    // until the fire is done and be gone once it returns, hence the count of 2.
    changed.fire(13);
    EXPECT_EQ(View::ended + Source::ended, 2);
}

TEST_F(LifetimeTest, AListenerMayDropTheEventsOwnerWhileOthersWait) {
    Ref<Source> source = make<Source>();
    SmartEvent<int>& changed = source->changed;
    Ref<Registration> first, second;
    int calls = 0;
    first = changed.register_([&](int) {
        ++calls;
        // Not the end of the source yet, as both handles hold it too. They are dropped in the next
        // two lines, the second before its turn, so it is not called.
        source.reset();
        second.reset();
        first.reset();
    });
    second = changed.register_([&](int) { ++calls; });
    changed.fire(1);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(Source::ended, 1);
}

// Nothing locks an event without an owner: what its listeners drop is gone at once.
TEST_F(LifetimeTest, AnEventMayEndInItsOwnFiring) {
    const LogCapture log;
    for (const bool waited : {false, true}) {
        auto event = std::make_unique<SmartEvent<int>>();
        const auto data = std::make_shared<std::string>("kept");
        std::vector<std::string> heard;
        Ref<Registration> first, second;
        first = event->register_([&, data](int value) {
            heard.push_back(*data + std::to_string(value));
            if (waited && value == 1) {
                event->fire(2);
                // In this round the listener ends the event while hearing 2, so the 3 that still
                // waits is thrown away with it, and the second listener does not hear the 2
                // either.
                event->fire(3);
                return;
            }
            event.reset();
            first.reset();  // after its event, in its own call
            // One count is the test's own variable, the other the callback that is just running.
            // The event and the handle are both gone, so the fire itself has to keep the callback
            // until it returns.
            EXPECT_EQ(data.use_count(), 2);
        });
        second = event->register_([&](int value) { heard.push_back("second" + std::to_string(value)); });
        SmartEvent<int>& plain = *event;
        plain.fire(1);
        EXPECT_EQ(data.use_count(), 1);
        EXPECT_EQ(heard, waited ? (std::vector<std::string>{"kept1", "second1", "kept2"})
                                : (std::vector<std::string>{"kept1"}));
        second->unregister();
    }
}

TEST_F(LifetimeTest, WhoListensToItselfEndsAllTheSame) {
    struct Egg : Object {
        ~Egg() override { ++Source::ended; }
        void init() {
            // A handle from `register_` would hold the egg, which in turn holds the handle, and
            // neither would end. This way of registering leaves the owner unheld, so dropping the
            // last outside reference is enough.
            own = cracked.registerWithin([this] { ++cracks; });
        }
        SmartEvent<> cracked{this};
        int cracks = 0;
        Ref<Registration> own;
    };
    auto egg = make<Egg>();
    egg->cracked.fire();
    EXPECT_EQ(egg->cracks, 1);
    egg.reset();
    EXPECT_EQ(Source::ended, 1);
}

TEST_F(LifetimeTest, OtherThreadsAreTurnedAwayInDebugBuilds) {
    SmartEvent<int> event;
    // A debug build must die with a message that contains "mainThread". In a release build the
    // macro just runs the statement and expects no death.
    EXPECT_DEBUG_DEATH(std::thread([&] { event.fire(1); }).join(), "mainThread");
}

TEST_F(LifetimeTest, TheCallbackOfAnEndedListenerIsReleased) {
    const LogCapture log;
    SmartEvent<int> event;
    const auto held = std::make_shared<int>();
    const auto handle = event.register_([held](int) {});
    Ref<Registration> late;
    const auto ending = event.register_([&](int) {
        handle->unregister();
        late = event.register_([held](int) {});
        late->unregister();
        // Counted are `held` itself and the first callback. The late one was released as soon as
        // it was ended, although it was still queued for registration.
        EXPECT_EQ(held.use_count(), 2);  // only the walk still knows the first one
    });
    event.fire(1);
    EXPECT_EQ(held.use_count(), 1);
    const auto last = event.register_([held](int) {});
    event.clear();
    EXPECT_EQ(held.use_count(), 1);
}

TEST_F(LifetimeTest, AFireThatWaitedMayHaveHeldTheLastOfTheEvent) {
    struct Owner : Object {
        // Declared without an owner, so a fire does not keep the surrounding object alive by
        // itself.
        SmartEvent<Ref<Owner>> event;
    };
    Ref<Owner> owner = make<Owner>();
    auto handle = owner->event.register_([&](const Ref<Owner>& self) {
        if (!owner) return;
        // The queued fire carries a reference to the owner. After the next line that is the last
        // one, so the owner, and the event in it, may end when the queued values are released,
        // while the event is still at work.
        owner->event.fire(self);
        owner = {};
    });
    SmartEvent<Ref<Owner>>& event = owner->event;  // nobody else holds the owner
    event.fire(owner);
    EXPECT_FALSE(owner);
    handle->unregister();
}

TEST_F(LifetimeTest, HandlesOutliveTheirEvent) {
    std::vector<Ref<Registration>> handles;
    {
        SmartEvent<int> event;
        for (int i = 0; i < 20; ++i) {
            handles.push_back(event.register_([](int) {}));
            if (i % 3 == 0) handles.back()->unregister();
        }
        // Handles 0, 3, 6 and so on up to 18 have ended before the fire, and handle 1 ends during
        // it. Once the event is gone, ending any of them again must do no harm.
        const auto ending = event.register_([&](int) { handles[1]->unregister(); });
        event.fire(1);
    }
    for (const auto& handle : handles) handle->unregister();
}

}  // namespace
}  // namespace TorqEngine
