/*
 * Checks the order in which a relay calls its listeners, and what happens when they change it
 * during a call. Each listener is a letter that adds itself to a string, so one dispatch reads as
 * a word, and acts can give a letter something to do when it is called. Bindings and links are
 * then tested as other ways to reach the same relay.
 */
#include "core/toolbox/relay.h"

#include <gmock/gmock.h>

namespace TorqEngine {
namespace {

struct Relays : testing::Test {
    // Listeners by one letter: equal letters make equal listeners.
    struct Note {
        Relays* test;
        char name;
        // The letter is noted before its act runs, so it shows even if the act upsets the rest of
        // the dispatch.
        void operator()(const int&) const {
            test->called += name;
            if (const auto act = test->acts.find(name); act != test->acts.end()) act->second();
        }
        // Compares the fixture's address and the letter, which lets a test remove a listener by
        // making an equal one.
        bool operator==(const Note&) const = default;
    };
    Procedure<int> note(char name) { return Note{this, name}; }
    // The word also stays in called, where a test finds what was heard before a throw.
    std::string dispatch() {
        called.clear();
        relay->dispatch(1);
        return called;
    }

    Ref<Relay<int>> relay = make<Relay<int>>();
    std::map<char, std::function<void()>> acts;
    std::string called;
};

TEST_F(Relays, CallTheLastListenerFirstAndOneTimeListenersOnce) {
    for (const char name : {'a', 'b', 'c'}) EXPECT_TRUE(relay->addListener(note(name)));
    for (const char name : {'x', 'y'}) EXPECT_TRUE(relay->addOnce(note(name)));
    EXPECT_FALSE(relay->addListener(note('a')));
    EXPECT_FALSE(relay->contains(note('x')));
    // What x adds during the dispatch waits for the next one: z is missing from the first word and
    // stands in the second, where x and y are gone.
    acts['x'] = [this] { relay->addOnce(note('z')); };
    EXPECT_EQ(dispatch(), "cbayx");
    EXPECT_EQ(dispatch(), "cbaz");
    // The flag allows a second a. It comes last and is called first; the removal below takes the
    // older one.
    EXPECT_TRUE(relay->addListener(note('a'), true));
    EXPECT_EQ(dispatch(), "acba");
    EXPECT_TRUE(relay->removeListener(note('a')));
    EXPECT_EQ(dispatch(), "acb");
}

// The walk goes down by index. When c at index 2 removes a, the others move down, so index 1 is c
// again and then b follows, which gives "ccbx". When c removes all, index 1 no longer exists and
// the dispatch throws.
TEST_F(Relays, ListenersMayRemoveOthersInMidCall) {
    struct {
        char who;
        std::function<void()> act;
        std::string called;
    } const cases[] = {
        {'b', [this] { relay->removeListener(note('b')); }, "cbax"},
        {'c', [this] { relay->removeListener(note('a')); }, "ccbx"},
        {'a', [this] { relay->removeAll(true, false); }, "cbax"},
        {'c', [this] { relay->removeAll(); }, "c"},
    };
    for (const auto& [who, act, expected] : cases) {
        // The relay is shared by the cases, so leftovers of the last one have to go first.
        relay->removeAll();
        for (const char name : {'a', 'b', 'c'}) relay->addListener(note(name));
        relay->addOnce(note('x'));
        acts = {{who, act}};
        if (expected == "c")
            EXPECT_THROW(dispatch(), IndexError);
        else
            dispatch();
        EXPECT_EQ(called, expected);
    }
}

TEST_F(Relays, WhatAListenerHeldMayUseTheRelayAsItEnds) {
    // Its end calls back into the relay while that is dropping listeners. It holds a plain
    // reference, as an owning one would tie relay and listener into a ring. The listener it adds
    // holds nothing, so the chain stops there.
    struct Farewell {
        explicit Farewell(Relay<int>& relay) : relay(relay) {}
        ~Farewell() {
            relay.removeAll(), relay.addOnce([](int) {});
        }
        Relay<int>& relay;
    };
    // Copies of the listener share one Farewell, which ends when the last copy goes.
    relay->addListener([held = std::make_shared<Farewell>(*relay)](int) {});
    relay->addOnce([held = std::make_shared<Farewell>(*relay)](int) {});
    relay->removeAll();
    EXPECT_EQ(relay->listenerCount(), 0);
}

TEST_F(Relays, ABindingSwitchesItsListener) {
    const auto link = relay->link();
    const auto binding = link->bindListener(note('a'));
    EXPECT_FALSE(link->bindListener(note('a')));
    link->addListener(note('b'));
    // The result says whether anything changed, and the listener is already on.
    EXPECT_FALSE(binding->enable(true));
    EXPECT_TRUE(binding->enable(false));
    EXPECT_FALSE(binding->enable(false));
    EXPECT_EQ(dispatch(), "b");
    EXPECT_TRUE(binding->enable(true));
    // Switching on adds the listener anew at the end, so a is now called before b.
    EXPECT_EQ(dispatch(), "ab");
}

TEST_F(Relays, ALinkKeepsItsRelayButCannotCallIt) {
    auto link = relay->link();
    EXPECT_EQ(relay->link(), link);
    // The link is an object of its own and not the relay seen through another type, so a cast does
    // not reach dispatch.
    EXPECT_FALSE(as<Relay<int>>(link));
    link->addOnce(note('x'));
    EXPECT_EQ(dispatch(), "x");

    // Watches the relay without keeping it alive. Once the fixture lets go, the link alone holds
    // it, and it ends with the link.
    const std::weak_ptr<Relay<int>> kept = relay;
    relay = {};
    EXPECT_TRUE(link->addListener(note('a')));
    EXPECT_EQ(link->listenerCount(), 1);
    link = {};
    EXPECT_TRUE(kept.expired());
}

}  // namespace
}  // namespace TorqEngine
