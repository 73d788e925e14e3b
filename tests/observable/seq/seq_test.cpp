/*
 * Tests what observable sequences and the views made from them do at their edges: indexes out of
 * range, functions and listeners that throw, listeners that change the source in the middle of a
 * change, and handles dropped too early. The usual path is to change a `MutableSeq`, let its
 * events pass through a view, and then compare two things: what the view answers when read, and
 * what a `Mirror` has pieced together from the view's events. The order of registration matters in
 * several tests, because a listener that throws or interferes has to be in place before the mirror
 * or view it is meant to disturb.
 */
#include "observable/map/observable_set.h"
#include "observable/seq/operators.h"
#include "tests/core/log_capture.h"
#include "tests/observable/view_check.h"

namespace TorqEngine {
namespace {

// Reads by walking and by index, and `read` itself expects both to agree. A `Ref` to a derived
// type needs the element type spelled out, as in `contentOf<int>(seq)`, because `T` can't be
// deduced through the conversion.
template <class T>
std::vector<T> contentOf(const Ref<Seq<T>>& seq) {
    return Mirror<Seq<T>>::read(*seq);
}

TEST(MutableSeq, RefusesWhatItDoesNotHold) {
    const auto seq = make<MutableSeq<int>>(std::vector{1, 2});
    const Mirror<Seq<int>> mirror(*seq);
    // With two elements, 2 is still a valid place to insert but no longer one to update or read,
    // so 3 and 2 are the first indexes past the end for these calls.
    EXPECT_THROW(seq->insert(3, 0), IndexError);
    EXPECT_THROW(seq->update(2, 0), IndexError);
    EXPECT_THROW(seq->removeAt(-1), IndexError);
    EXPECT_THROW(seq->remove(7), IndexError);
    EXPECT_THROW(seq->at(2), IndexError);
    // A refused change must leave the elements alone and must not be told either, or the mirror
    // would differ.
    EXPECT_EQ(contentOf<int>(seq), (std::vector{1, 2}));
    EXPECT_EQ(mirror.content, (std::vector{1, 2}));
}

TEST(MutableSeq, AWalkEndsWhenElementsComeOrGoButNotWhenTheyAreReplaced) {
    const auto seq = make<MutableSeq<std::string>>(std::vector<std::string>{"a", "b"});
    const auto walk = seq->itor();
    EXPECT_TRUE(walk->moveNext());
    // Replacing an element keeps the walk alive, and since index 1 has not been reached yet, the
    // walk meets the new "c".
    seq->update(1, "c");
    EXPECT_TRUE(walk->moveNext());
    EXPECT_EQ(walk->current(), "c");
    seq->add("d");
    EXPECT_THROW(walk->moveNext(), InvalidOperationError);
}

TEST(MutableSeq, FindsNoNaN) {
    const auto seq = make<MutableSeq<float>>(std::vector{0.f, NAN});
    // NaN is unequal to itself, so the NaN at index 1 is not found, while -0 equals the 0 at index
    // 0.
    EXPECT_EQ(seq->indexOf(NAN), -1);
    EXPECT_EQ(seq->indexOf(-0.f), 0);
}

TEST(MutableSeq, IsEmptiedEvenWhenAListenerThrows) {
    const auto seq = make<MutableSeq<int>>(std::vector{1, 2, 3});
    // Elements leave from the last to the first, so the throw at index 1 comes halfway: index 0
    // must still go. The mirror is registered after this listener and must hear of every removal
    // all the same.
    const auto failing = BulkChangeExtension::registerRemovedOnly(*seq, [](int idx, int) {
        if (idx == 1) throw Error("no");
    });
    const Mirror<Seq<int>> mirror(*seq);
    EXPECT_THROW(seq->clear(), Error);
    EXPECT_EQ(seq->count(), 0);
    EXPECT_TRUE(mirror.content.empty());
}

TEST(MutableSeq, WhatAListenerAddsWhileTheListIsEmptiedStays) {
    // The number of removals is settled before the first one; a loop that ran until the list was
    // empty would never end with this listener. For `clear`, {1, 2, 3} becomes {1, 2, 13}, then
    // {1, 13, 12}, then {13, 12, 11}. `replaceWith({7})` removes 3 and 2 but updates 1 to 7, so no
    // 11 appears.
    const std::pair<std::function<void(MutableSeq<int>&)>, std::vector<int>> cases[] = {
        {[](auto& seq) { seq.clear(); }, {13, 12, 11}},
        {[](auto& seq) { seq.clearUntilRemaining(1); }, {1, 13, 12}},
        {[](auto& seq) { seq.replaceWith({7}); }, {7, 13, 12}},
    };
    for (const auto& [shorten, content] : cases) {
        const auto seq = make<MutableSeq<int>>(std::vector{1, 2, 3});
        const auto refilling = seq->onRemoved().register_([&](int, int value) { seq->add(value + 10); });
        shorten(*seq);
        EXPECT_EQ(contentOf<int>(seq), content);
    }
    // The set must have let go of a value before it tells, so that the same value can come back:
    // {1, 2} loses 2 and regains it at the end, then the same happens to 1, which gives {2, 1}.
    const auto set = make<ObservableSet<int>>(std::vector{1, 2});
    const auto refilling = set->onRemoved().register_([&](int, int value) { set->add(value); });
    set->clear();
    EXPECT_EQ(contentOf<int>(set), (std::vector{2, 1}));
}

TEST(Views, AnIndexThatIsOutOfStepIsAnError) {
    const LogCapture quiet;
    // Tells what it is told to, whatever it holds.
    struct Liar final : SeqMutation<int> {
        // Claims to be empty, so whatever index an event names is out of step with it.
        int count() const override { return 0; }
        int at(int) const override { throw IndexError(); }
        using SeqMutation<int>::events;
    };
    const auto liar = make<Liar>();
    const Ref<Seq<int>> source = liar;
    const Ref<Seq<int>> views[] = {
        Observable::filterBy(source, [](int) { return true; }),
        Observable::shuffle(source),
        Observable::inverse(source),
        Observable::enforceOrder(source),
        Observable::join(source, source),
        Observable::padRight(
            source, [] { return 0; }, 1),
    };
    for (const auto& view : views) {
        const auto listening = view->onRemoved().register_([](int, int) {});
        // The errors of the listeners arrive gathered in one `EventFireException`, and each one
        // inside must be an `IndexError`. A view that silently accepts the event fails the test
        // too.
        const auto tell = [&](auto change) {
            try {
                change();
                ADD_FAILURE() << "nobody complained";
            } catch (const EventFireException& error) {
                for (const Exception& each : error.exceptions) EXPECT_TRUE(each.as<IndexError>()) << each.message();
            }
        };
        // One index is too high and one is negative, since a check against the upper end alone
        // would let -1 through.
        tell([&] { liar->events.onAdd(3, 1); });
        tell([&] { liar->events.onAdd(-1, 1); });
        tell([&] { liar->events.onRemove(3, 1); });
        tell([&] { liar->events.onUpdate(3, 1, 1); });
    }
}

TEST(MutableSingleSeq, TellsOnlyRealChanges) {
    const auto value = make<MutableSingleSeq<float>>();
    std::vector<std::string> heard;
    const auto listening = Observable::onAnyChange(*value, [&](int idx, float now, float before) {
        heard.push_back(toText(idx) + ": " + toText(before) + " " + toText(now));
    });
    EXPECT_FALSE(value->hasContent());
    EXPECT_THROW(value->content(), Error);
    value->unSet();
    // Repeating 1, going from 0 to -0 and repeating NaN are no changes. NaN counts as the same as
    // NaN here, unlike in `MutableSeq::indexOf`.
    for (const float next : {1.f, 1.f, 0.f, -0.f, NAN, NAN}) value->setContent(next);
    const auto walk = value->itor();
    value->setContent(4);
    // The index is not looked at: 5 gives the content just as 0 would.
    EXPECT_EQ(value->at(5), 4);
    value->unSet();
    value->setContent(4);
    // Ten calls give six notes; the silent ones are `unSet` on an empty value, the second 1, the
    // -0 and the second NaN. An absent value is told as 0, the default of float.
    EXPECT_EQ(heard, (std::vector<std::string>{"0: 0 1", "0: 1 0", "0: 0 NaN", "0: NaN 4", "0: 4 0", "0: 0 4"}));

    // The walk stands before its element until the first `moveNext` and behind it after the last,
    // and `current` throws in both places. It keeps the NaN although the content has since become
    // 4, been unset and become 4 again.
    EXPECT_THROW(walk->current(), Error);
    EXPECT_TRUE(walk->moveNext());
    EXPECT_TRUE(std::isnan(walk->current())) << "the value of the moment when the walk began";
    EXPECT_FALSE(walk->moveNext());
    EXPECT_THROW(walk->current(), Error);
}

TEST(BulkChangeExtension, OneHandleEndsEverything) {
    const auto seq = make<MutableSeq<int>>(std::vector{5});
    std::string heard;
    auto all = BulkChangeExtension::registerNewValue(*seq, [&](int idx, int now, int before) {
        heard += toText(idx) + ":" + toText(before) + ">" + toText(now) + " ";
    });
    // Additions and updates bring a new value, with 0 standing for the missing old one of an
    // addition. The removal brings none, so it leaves no trace in `heard`.
    seq->add(6);
    seq->update(0, 7);
    seq->removeAt(0);
    EXPECT_EQ(heard, "1:0>6 0:5>7 ");
    all->unregister();
    // Unregistering a second time must do nothing.
    all->unregister();
    seq->add(8);
    EXPECT_EQ(heard, "1:0>6 0:5>7 ");
}

TEST(Observable, MonitorsWatchAKeyOrWhatPassesATest) {
    const auto seq = make<MutableSeq<int>>(std::vector{1, 2, 3});
    std::string heard;
    const auto note = [&](const char* who) {
        return [&heard, who](int idx, int now, int before) {
            heard += who + toText(idx) + ":" + toText(before) + ">" + toText(now) + " ";
        };
    };
    const Ref<Registration> monitors[] = {
        Observable::monitor(*seq, 1, note("key ")),
        Observable::monitor(
            *seq, [](int idx) { return idx > 2; }, note("above ")),
        Observable::monitor(
            *seq, [](int, int value) { return value > 10; }, note("big ")),
        Observable::monitorNewValue(*seq, 0, [&](int now) { heard += "new " + toText(now) + " "; }),
        Observable::monitorUpdateOnly(
            *seq, 0, [&](int now, int before) { heard += "was " + toText(before) + " is " + toText(now) + " "; }),
    };
    // The steps build on each other, from {1, 2, 3}. Monitors go by the index in the event, not by
    // what slides into a place: inserting at 0 moves 1 to index 1, yet "key" stays silent. The
    // test on the value looks at the new value of an update, so going from 20 to 5 is not "big",
    // but at the old value of a removal, so taking out 11 is.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { seq->insert(0, 4); }, "new 4 "},
        {[&] { seq->update(0, 4); }, "new 4 was 4 is 4 "},
        {[&] { seq->removeAt(0); }, ""},
        {[&] { seq->update(1, 20); }, "key 1:2>20 big 1:2>20 "},
        {[&] { seq->update(1, 5); }, "key 1:20>5 "},
        {[&] { seq->add(11); }, "above 3:0>11 big 3:0>11 "},
        {[&] { seq->removeAt(3); }, "above 3:11>0 big 3:11>0 "},
    };
    for (const auto& [change, expected] : cases) {
        heard.clear();
        change();
        EXPECT_EQ(heard, expected);
    }
}

TEST(FilteredSeq, StaysInStepWhenTheFilterThrows) {
    const auto seq = make<MutableSeq<int>>(std::vector{1, 2, 3});
    const auto view = Observable::filterBy(seq, [](int value) {
        if (value < 0) throw Error("cannot tell");
        return value % 2 == 1;
    });
    const Mirror<Seq<int>> mirror(*view);
    // The error reaches the caller, but the source keeps -1 and is now {1, -1, 2, 3}. The view has
    // to count that place as one that doesn't pass.
    EXPECT_THROW(seq->insert(1, -1), Error);
    EXPECT_EQ(mirror.content, (std::vector{1, 3}));
    // Index 3 exists only if the view counted -1; otherwise it would know three places. The next
    // update turns the failed place into a 7 that passes, between 1 and 5.
    seq->update(3, 5);
    seq->update(1, 7);
    EXPECT_EQ(contentOf(view), (std::vector{1, 7, 5}));
    EXPECT_EQ(mirror.content, (std::vector{1, 7, 5}));
}

TEST(MappedSeq, StaysInStepWhenItsFunctionThrows) {
    const auto seq = make<MutableSeq<int>>(std::vector{1, 2});
    const auto view = Observable::map(seq, [](int value) {
        if (value < 0) throw Error("cannot tell");
        return value * 10;
    });
    const Mirror<Seq<int>> mirror(*view);
    // A failed insert leaves a hidden place that still counts for later indexes: after the first
    // three steps the source is {-1, 1, 2, -2, 3} and the view {10, 20, 30}. A failed update keeps
    // the earlier result: with -7 in place of 2, the view goes on showing 20 until that element is
    // removed in the last step.
    const std::pair<std::function<void()>, std::vector<int>> steps[] = {
        {[&] { seq->insert(0, -1); }, {10, 20}},
        {[&] { seq->add(-2); }, {10, 20}},
        {[&] { seq->add(3); }, {10, 20, 30}},
        {[&] { seq->removeAt(1); }, {20, 30}},
        {[&] { seq->update(2, 4); }, {20, 40, 30}},
        {[&] { seq->update(0, -5); }, {20, 40, 30}},
        {[&] { seq->insert(0, 6); }, {60, 20, 40, 30}},
        {[&] { seq->removeAt(1); }, {60, 20, 40, 30}},
        {[&] { seq->update(1, -7); }, {60, 20, 40, 30}},
        {[&] { seq->removeAt(1); }, {60, 40, 30}},
    };
    for (const auto& [change, content] : steps) {
        try {
            change();
        } catch (const Error& error) {
            EXPECT_EQ(error.message(), "cannot tell");
        }
        EXPECT_EQ(contentOf(view), content) << "beside " << testing::PrintToString(contentOf<int>(seq));
        EXPECT_EQ(mirror.content, content);
    }
}

TEST(SortedSeq, RefusesSharedKeysAtFirst) {
    const auto seq = make<MutableSeq<int>>(std::vector{12, 22});
    // Both values have the key 2. This refusal concerns making the view; keys that come to be
    // shared later are handled differently, as the "sortBy shared keys" row in views_test.cpp
    // shows.
    EXPECT_THROW(Observable::sortBy(seq, [](int value) { return value % 10; }), ArgumentError);
}

TEST(InversedSeq, AWalkMayTakeOutWhatItHasVisited) {
    const auto source = make<MutableSeq<int>>(std::vector{1, 2, 3, 4});
    const auto inversed = Observable::inverse(source);
    std::vector<int> visited;
    // The walk goes down the source's indexes, so removing a visited element shifts none that are
    // still to come. The 5 added at the end of the source lands at the front of the view, behind
    // the walk, and is not visited.
    for (const int value : *inversed) {
        visited.push_back(value);
        if (value % 2 == 0) source->remove(value);
        if (value == 1) source->add(5);
    }
    EXPECT_EQ(visited, (std::vector{4, 3, 2, 1}));
    EXPECT_EQ(contentOf(inversed), (std::vector{5, 3, 1}));
}

TEST(ConcatedSeq, IndexesAreReadFromTheSourceTheyFallInto) {
    // Empty sources in the middle, two of them in a row, must be skipped: index 2 is the first
    // element of the third source, and index 5 the only one of the last.
    const auto lengths = {2, 0, 3, 0, 0, 1};
    std::vector<Ref<Seq<int>>> sources;
    int next = 0;
    for (const int length : lengths) {
        std::vector<int> values(length);
        for (int& value : values) value = next++;
        sources.push_back(make<MutableSeq<int>>(values));
    }
    const auto joined = make<ConcatedSeq<int>>(sources);
    EXPECT_EQ(contentOf<int>(joined), (std::vector{0, 1, 2, 3, 4, 5}));
    EXPECT_THROW(joined->at(6), IndexError);
    EXPECT_THROW(joined->at(-1), IndexError);
}

TEST(MergedSeq, FollowsASequenceUntilItHasLeftEmpty) {
    using Ints = Ref<MutableSeq<int>>;
    const Ints a = make<MutableSeq<int>>(std::vector{1, 2}), b = make<MutableSeq<int>>(std::vector{3});
    const auto all = make<MutableSeq<Ints>>(std::vector{a, b});
    // As a group does it: it leaves as soon as it is empty, before others have heard of its last element.
    const auto leaving = BulkChangeExtension::registerRemovedOnly(*b, [&](int, int) { all->remove(b); });
    // Made after `leaving`, so `b` is taken out of `all` while the view still shows 3 and `b` is
    // already empty. The view can't learn from `b` what to remove; it has to know that itself.
    const auto merged = Observable::fuzzyFlatten(all);
    const Mirror<Seq<int>> mirror(*merged);

    // The new element joins at the end of the view, although it is inserted at the front of `a`.
    a->insert(0, 4);
    b->removeAt(0);
    EXPECT_EQ(contentOf(merged), (std::vector{1, 2, 4}));
    b->add(5);
    all->add(b);
    all->remove(a);
    // `a` is no longer in `all`, so its 6 must not show up.
    a->add(6);
    EXPECT_EQ(contentOf(merged), (std::vector{5}));
    a->clear();
    all->update(0, a);
    a->add(7);
    EXPECT_EQ(contentOf(merged), (std::vector{7}));
    // A sequence may be in the merged view once; a second entry is refused and leaves the content
    // as it was.
    EXPECT_THROW(all->add(a), ArgumentError);
    EXPECT_EQ(mirror.content, (std::vector{7}));
}

TEST(MergedSeq, ASequenceMayChangeAndLeaveBeforeItTells) {
    const auto numbers = make<MutableSeq<int>>(std::vector{1, 2, 3});
    const auto all = make<MutableSeq<Ref<MutableSeq<int>>>>(std::vector{numbers});
    const auto leaving =
        BulkChangeExtension::registerUpdateOnly(*numbers, [&](int, int, int) { all->clearUntilRemaining(0); });
    const auto merged = Observable::fuzzyFlatten(all);
    // The first update already empties `all`, at a time when `numbers` holds new values the view
    // has not heard of. The view must take out what it shows, not what `numbers` now holds.
    numbers->replaceWith(std::vector{4, 5, 6});
    EXPECT_EQ(contentOf(merged), std::vector<int>());

    const auto shortening =
        BulkChangeExtension::registerAddedOnly(*merged, [&](int, int) { numbers->clearUntilRemaining(1); });
    // As soon as 4 has been added, the listener cuts `numbers` down to {4}, while the view is
    // still taking the sequence in. 5 and 6 must not follow.
    all->add(numbers);
    EXPECT_EQ(contentOf(merged), std::vector{4});
}

TEST(CastedSeq, SharesTheListenersOfItsSource) {
    struct Special : Object {};
    const auto source = make<MutableSeq<Ref<Special>>>();
    Ref<Seq<Ref<Object>>> general = Observable::castTo<Ref<Object>>(source);
    int heard = 0;
    const auto listening = general->onAdded().register_([&](int, const Ref<Object>&) { ++heard; });
    const auto direct = source->onAdded().register_([&](int, const Ref<Special>&) { ++heard; });
    source->add(make<Special>());
    source->add(nullptr);
    EXPECT_EQ(heard, 4);
    EXPECT_EQ(general->at(0), source->at(0));
    EXPECT_FALSE(general->at(1));
    // Clearing through the cast also ends `direct`, which was registered on the source: both share
    // one list of listeners. Two additions heard by two listeners gave 4, and the third adds
    // nothing.
    general->onAdded().clear();
    source->add(nullptr);
    EXPECT_EQ(heard, 4);
}

TEST(ShuffledSeq, KeepsTheOrderOfWhatStays) {
    const auto source = make<MutableSeq<int>>(std::vector{1, 2, 3, 4, 5});
    const auto shuffled = Observable::shuffle(source);
    const auto before = contentOf(shuffled);
    // The new element may land anywhere, but it must not make the others trade places, so taking
    // it out restores the former order.
    source->insert(2, 9);
    source->removeAt(2);
    EXPECT_EQ(contentOf(shuffled), before);
}

TEST(Views, AWalkHoldsTheViewThatIsMadeForIt) {
    const auto source = make<MutableSeq<int>>(std::vector{1, 2});
    // Nothing but `doubled` holds the mapped view. It must keep the view alive, and each `begin`
    // must start a new walk that sees the source as it is then.
    const auto doubled = Observable::asEnumerable(Observable::map(source, [](int value) { return value * 2; }));
    EXPECT_EQ(std::vector(doubled.begin(), doubled.end()), (std::vector{2, 4}));
    source->add(3);
    EXPECT_EQ(std::vector(doubled.begin(), doubled.end()), (std::vector{2, 4, 6}));
}

TEST(Views, AListenerMayDropTheViewThatCallsIt) {
    const auto source = make<MutableSeq<int>>(std::vector{1, 2, 3, 4});
    Ref<Seq<int>> view = Observable::takeLeft(source, 2);
    Ref<Registration> listening = BulkChangeExtension::registerRemovedOnly(*view, [&](int, int) {
        // Drops the test's handles to the view and to this listener while the view is in the
        // middle of telling. It still has 3 to take in after losing 1, so it must last until the
        // change is done.
        view = nullptr;
        listening = nullptr;
    });
    source->removeAt(0);
    EXPECT_FALSE(view);
    source->removeAt(0);
}

TEST(Views, AListenerThatThrowsDoesNotCutAChangeShort) {
    const auto source = make<MutableSeq<int>>(std::vector{1, 2, 3, 4});
    const auto view = Observable::enforceOrder(Observable::takeLeft(source, 3));
    const auto failing = Observable::onAnyChange(*view, [] { throw Error("no"); });
    const Mirror<Seq<int>> mirror(*view);
    // One insertion means two changes for the view, as 3 goes and 5 comes. The listener throws at
    // each, and yet the mirror, registered after it, must hear both before the error reaches the
    // caller.
    EXPECT_THROW(source->insert(0, 5), Error);
    EXPECT_EQ(mirror.content, (std::vector{5, 1, 2}));
}

}  // namespace
}  // namespace TorqEngine
