/*
 * Checks how registrations are ended singly, in groups and in maps by key, and how two callback
 * helpers clear or guard a call. The fixture's registrations write their name into a shared list
 * when they end, so the order and number of endings can be read from `take`, which also empties
 * the list. The later tests file real event subscriptions in the same containers and watch a sum
 * instead.
 */
#include "events/registration.h"

#include <gmock/gmock.h>

#include "events/dispatch.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct RegistrationTest : testing::Test {
    struct Noted final : Registration {
        Noted(std::string name, std::vector<std::string>& ended) : name(std::move(name)), ended(ended) {}
        void unregister() override {
            // Thrown before the name is noted, so a failed ending leaves no trace in the list.
            if (name == "broken") throw Error("stuck");
            ended.push_back(name);
        }
        std::string name;
        std::vector<std::string>& ended;
    };
    Ref<Registration> note(std::string name) { return make<Noted>(std::move(name), ended); }
    std::vector<std::string> take() { return std::exchange(ended, {}); }

    std::vector<std::string> ended;
};

TEST_F(RegistrationTest, AGroupEndsItsMembersInOrderAndOnce) {
    RegistrationGroup group{note("a"), note("b")};
    const auto inner = make<RegistrationGroup>();
    inner->addRegistration({note("c"), note("d")});
    // The inner group becomes a member itself, so ending the outer one passes through it to "c"
    // and "d". Both groups are empty afterwards: the second round ends "e" alone, and the inner
    // group has nothing left to end.
    group += inner;
    group.unregister();
    EXPECT_THAT(take(), ElementsAre("a", "b", "c", "d"));
    group.addRegistration(note("e"));
    inner->unregister();
    group.unregister();
    EXPECT_THAT(take(), ElementsAre("e"));
    unregisterIfNotNull(nullptr);
}

TEST_F(RegistrationTest, AMemberThatFailsLeavesTheGroupAsItIs) {
    RegistrationGroup group{note("a"), note("broken"), note("c")};
    // "a" ends, "broken" throws and "c" is not reached. The group keeps its members, so the second
    // try starts from the front again and "a" is noted twice.
    EXPECT_THROW(group.unregister(), Error);
    EXPECT_THROW(group.unregister(), Error);
    EXPECT_THAT(take(), ElementsAre("a", "a"));
}

TEST_F(RegistrationTest, AMapHoldsOneForEachKey) {
    RegistrationMap<std::string> map;
    map.addRegistration("egg", note("a"));
    // The refused newcomer is not ended by the map, and an unknown key such as "coin" is passed
    // over, so the list is still empty afterwards.
    EXPECT_THROW(map.addRegistration("egg", note("b")), ArgumentError);
    map.unregister("coin");
    EXPECT_THAT(take(), IsEmpty());
    map.unregister("egg");
    EXPECT_FALSE(map.isRegistered("egg"));
    map.addRegistration("egg", note("c"));
    map.unregister();
    map.unregister();
    EXPECT_THAT(take(), ElementsAre("a", "c"));
}

TEST_F(RegistrationTest, AGroupMapHoldsManyForEachKey) {
    RegistrationGroupMap<int> map;
    for (const char* name : {"a", "b"}) map.addRegistration(1, note(name));
    map.addRegistration(2, note("c"));
    map.unregister(1);
    EXPECT_THAT(take(), ElementsAre("a", "b"));
    map.unregister();
    EXPECT_THAT(take(), ElementsAre("c"));
}

TEST_F(RegistrationTest, SubscriptionsAreFiledInOneStep) {
    SmartEvent<int> event;
    RegistrationGroup group;
    RegistrationMap<int> map;
    int sum = 0;
    SmartEventExtension::registerIntoGroup(event, group, [&](int value) { sum += value; });
    SmartEventExtension::registerIntoMap(event, map, 1, [&](int value) { sum += 10 * value; });
    // The key is taken: the new subscription ends at once, the old one stays.
    EXPECT_THROW(SmartEventExtension::registerIntoMap(event, map, 1, [&](int value) { sum += 100 * value; }),
                 ArgumentError);
    // The group's listener adds 1 and the map's adds 10, which makes 11. With the group ended, the
    // second fire adds 10 more for 21; a surviving third listener would show up as hundreds.
    event.fire(1);
    EXPECT_EQ(sum, 11);
    group.unregister();
    event.fire(1);
    EXPECT_EQ(sum, 21);
}

TEST(ProcedureUtil, EmptiesTheVariableBeforeTheCall) {
    std::string heard;
    Procedure<int> pending;
    pending = [&](int value) {
        heard += std::to_string(value);
        EXPECT_FALSE(pending);
        pending = [&](int next) { heard += "next" + std::to_string(next); };
    };
    // The first call writes "1" and refills the variable from within. Clearing it after the call
    // instead would lose that new callback. The second call runs it for "next2", and the third
    // finds the variable empty and does nothing.
    ProcedureUtil::dispatchAndClear(pending, 1);
    ProcedureUtil::dispatchAndClear(pending, 2);
    ProcedureUtil::dispatchAndClear(pending, 3);
    EXPECT_EQ(heard, "1next2");
}

TEST(ProcedureExtension, HandsFailuresToTheHandler) {
    std::string caught;
    const auto guarded = ProcedureExtension::tryCatch(Procedure<int>([](int value) {
                                                          if (value > 1) throw std::runtime_error("too much");
                                                      }),
                                                      [&](const Exception& error) { caught += error.message(); });
    guarded(1);
    EXPECT_EQ(caught, "");
    // The value 2 makes the callback throw. The handler gets the standard exception wrapped as an
    // Exception, and nothing reaches the caller.
    guarded(2);
    EXPECT_EQ(caught, "too much");
}

}  // namespace
}  // namespace TorqEngine
