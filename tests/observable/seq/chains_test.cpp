/*
 * Random chains of sequence views are hung on one mutable source, which is then edited step by
 * step while listeners fail, edit it once more or hang further views in the middle of an event.
 * After a step, a view must hold the same as one freshly made over the view above it, and so must
 * the mirror attached when the view was made. The remaining tests pin down single situations: a
 * window moved while it is moving, a listener that keeps causing its own event, and a maximum
 * whose source is emptied while a removal is being told.
 */
#include <algorithm>

#include "observable/map/operators.h"
#include "observable/seq/operators.h"
#include "observable/seq/shifted_index_seq.h"
#include "tests/core/log_capture.h"
#include "tests/observable/view_check.h"

namespace TorqEngine {
namespace {

using Values = std::vector<int>;
using View = Ref<Seq<int>>;

int itself(int value) { return value; }
// Different values share a last digit, 11 and 21 for example, so the link that sorts by it takes
// the value itself as a second key.
int digit(int value) { return value % 10; }
bool even(int value) { return value % 2 == 0; }

// Views whose content follows from their source's alone, whatever has happened before.
const std::pair<const char*, View (*)(const View&)> links[] = {
    {"map", [](const View& s) { return Observable::map(s, [](int value) { return value + 1; }); }},
    {"filterBy", [](const View& s) { return Observable::filterBy(s, even); }},
    {"sortBy", [](const View& s) { return Observable::sortBy(s, digit, itself); }},
    {"inverse", [](const View& s) { return Observable::inverse(s); }},
    {"enforceOrder", [](const View& s) { return Observable::enforceOrder(s); }},
    {"join", [](const View& s) { return Observable::join(s, Observable::filterBy(s, even), s); }},
    {"append", [](const View& s) { return Observable::append(s, 5); }},
    {"slice", [](const View& s) -> View { return Observable::slice(s, 1, 5); }},
    {"takeRight", [](const View& s) { return Observable::takeRight(s, 4); }},
    {"takeLast", [](const View& s) -> View { return Observable::takeLast(s); }},
    {"padLeft",
     [](const View& s) {
         // The filler is a constant, since one that counted its calls would differ between an old
         // view and a fresh one.
         return Observable::padLeft(
             s, [] { return 7; }, 4);
     }},
    {"padRight",
     [](const View& s) {
         return Observable::padRight(
             s, [] { return 8; }, 4);
     }},
    {"toFixedLength", [](const View& s) { return Observable::toFixedLength(s, 4, itself); }},
    {"shuffle", [](const View& s) { return Observable::sortBy(Observable::shuffle(s), itself); }},
    {"shifted", [](const View& s) { return Observable::sortBy(make<ShiftedIndexSeq<int>>(s, 2), itself); }},
    {"indexBy", [](const View& s) { return Observable::sortBy(Observable::indexBy(s, itself)->values(), itself); }},
    {"groupBy",
     [](const View& s) {
         // Sorting at the end takes the order in which the groups arose out of the comparison.
         return Observable::sortBy(Observable::fuzzyFlatten(Observable::groupBy(s, digit)->values()), itself);
     }},
    {"max", [](const View& s) -> View { return Observable::max(s, itself); }},
};

// Makes one random change: of ten draws three insert, one adds, two update, two remove and two
// replace the whole content. Above ten values it is always a replacement, which leaves at most
// five, so the source stays small. An update or removal drawn for an empty source does nothing.
void edit(MutableSeq<int>& source, std::mt19937& random) {
    // The bound must be above zero, so callers test count first or pass count + 1, which also
    // allows an insertion at the end.
    const auto below = [&](int bound) { return static_cast<int>(random() % static_cast<unsigned>(bound)); };
    const int count = source.count();
    switch (count > 10 ? 9 : below(10)) {
        case 0:
        case 1:
        case 2:
            return source.insert(below(count + 1), below(30));
        case 3:
            return source.add(below(30));
        case 4:
        case 5:
            if (count > 0) source.update(below(count), below(30));
            return;
        case 6:
        case 7:
            if (count > 0) source.removeAt(below(count));
            return;
        default: {
            Values values = Mirror<Seq<int>>::read(source);
            std::shuffle(values.begin(), values.end(), random);
            // Cuts the shuffled values or fills up with threes: two values resized to 5 gain three
            // equal ones, which brings in duplicates.
            values.resize(static_cast<std::size_t>(below(6)), 3);
            return source.replaceWith(values);
        }
    }
}

// Nothing but the failures that the test made itself.
bool isOurs(const Exception& error) {
    // Failures may come bundled, even bundles within bundles, so the same rule is applied to each;
    // a single foreign one makes the whole bundle foreign.
    if (const auto* several = error.as<EventFireException>())
        return std::all_of(several->exceptions.begin(), several->exceptions.end(), isOurs);
    return error.message() == "now and then";
}

// Keeps the maker beside the view, so that a fresh view can be made for comparison after any later
// step.
struct Link {
    View (*make)(const View&);
    View view;
    // On the heap, so that its address stays the same when a vector of links grows; declared after
    // the view, so it is destroyed first.
    std::unique_ptr<Mirror<Seq<int>>> mirror;
};

Link hang(View (*make)(const View&), const View& source) {
    const View view = make(source);
    return {make, view, std::make_unique<Mirror<Seq<int>>>(*view)};
}

// Whatever hangs on whatever, whoever fails or changes the source on the way and whenever a view is made: it holds what
// it would hold if it were made afterwards, and its events tell just that.
TEST(Chains, StayInStepThoughListenersFail) {
    const LogCapture quiet;
    for (unsigned seed = 0; seed < 300 && !testing::Test::HasFailure(); ++seed) {
        // This one generator decides the chain, the edits and the failures, so the seed in the
        // trace is enough to repeat a run of the same build.
        std::mt19937 random(seed);
        const auto source = make<MutableSeq<int>>(Values{4, 11, 7, 22, 9});
        std::string names;
        std::vector<Link> chain;
        // Views made by a listener during an event, each with the view it hangs on, which the
        // check needs to make a fresh one.
        std::vector<std::pair<View, Link>> late;
        std::vector<Ref<Registration>> listeners;
        int again = 0;  // how often a listener may still change the source
        for (unsigned length = 1 + random() % 4; length > 0; --length) {
            const auto& [name, make] = links[random() % std::size(links)];
            names += std::string(" ") + name;
            const View above = chain.empty() ? View(source) : chain.back().view;
            // Both above and make are captured by value because they end with this round of the
            // loop. The plain pointer keeps the listener from owning the view it listens to.
            listeners.push_back(Observable::onAnyChange(*above, [&, above = above.get(), make = make] {
                if (random() % 60 == 0) late.emplace_back(refTo(above), hang(make, refTo(above)));
                // The allowance is spent before the edit, so events caused by that edit cannot
                // start another one.
                if (again > 0 && random() % 8 == 0) --again, edit(*source, random);
                // Throwing comes last, as it would otherwise skip the two actions before it.
                if (random() % 8 == 0) throw Error("now and then");
            }));
            chain.push_back(hang(make, above));
        }
        for (int step = 0; step < 25 && !testing::Test::HasFailure(); ++step) {
            SCOPED_TRACE("chain" + names + ", seed " + toText(seed) + ", step " + toText(step));
            again = 1;
            try {
                edit(*source, random);
            } catch (...) {
                // A failing listener may surface here, but the checks below still run: a failure
                // must not leave a view out of step.
                EXPECT_TRUE(isOurs(Exception::current())) << Exception::current().message();
            }
            const auto check = [](const Link& link, const View& above) {
                const Values content = Mirror<Seq<int>>::read(*link.view);
                EXPECT_EQ(content, Mirror<Seq<int>>::read(*link.make(above)));
                EXPECT_EQ(link.mirror->content, content);
            };
            View above = source;
            for (const Link& link : chain) {
                check(link, above);
                above = link.view;
            }
            for (const auto& [above, link] : late) check(link, above);
        }
    }
}

// A listener of a window moves it again, or changes its source, while the window is moving.
TEST(Chains, AWindowShowsItsRangeWhateverItsListenersDo) {
    using Step = void (*)(MutableSeq<int>&, SlicedSeq<int>&);
    const std::pair<const char*, Step> steps[] = {
        {"setRange",
         [](auto&, auto& window) {
             window.setRange({1, 5});
         }},
        {"expandBy", [](auto&, auto& window) { window.expandBy(2); }},
        {"contractBy", [](auto&, auto& window) { window.contractBy(2); }},
        {"insert", [](auto& source, auto&) { source.insert(0, 9); }},
        {"removeAt", [](auto& source, auto&) { source.removeAt(0); }},
    };
    for (const auto& [first, step] : steps)
        for (const auto& [second, meddle] : steps) {
            SCOPED_TRACE(std::string(first) + " and " + second);
            const auto source = make<MutableSeq<int>>(Values{1, 2, 3, 4, 5, 6, 7, 8});
            const auto window = Observable::slice(source, 2, 6);
            const Mirror<Seq<int>> mirror(*window);
            bool done = false;
            const auto meddling = Observable::onAnyChange(*window, [&, &meddle = meddle] {
                // The flag is set before meddling, so the events that the meddling causes do not
                // call it again.
                if (!std::exchange(done, true)) meddle(*source, *window);
            });
            step(*source, *window);
            const Values content = Mirror<Seq<int>>::read(*window);
            // The expected content is cut by the range the window reports now, so the test does
            // not prescribe which of two competing moves wins.
            EXPECT_EQ(content,
                      Mirror<Seq<int>>::read(*Observable::slice(source, window->range().a, window->range().b)));
            EXPECT_EQ(mirror.content, content);
        }
}

TEST(Chains, ListenersThatGoOnForEverAreNamedInTheLog) {
    const LogCapture log;
    const auto source = make<MutableSeq<int>>(Values{0});
    // Each update raises the value by one and fires this listener again; the limit of 2000 makes
    // sure that the test ends.
    const auto counting = source->onUpdated().register_([&](int, int value, int) {
        if (value < 2000) source->update(0, value + 1);
    });
    source->update(0, 1);
    EXPECT_EQ(log.lines.size(), 1u);
}

TEST(Chains, TheLargestMayHaveGoneBeforeItsChangesAreTold) {
    const auto source = make<MutableSeq<int>>(Values{3, 5});
    const auto meddling = source->onRemoved().register_([&](int, int) {
        // The count guards against updating an empty source when the clearing itself is told as a
        // removal.
        if (source->count() > 0) source->update(0, 4), source->clear();
    });
    const auto largest = Observable::max(source, itself);
    source->removeAt(1);
    EXPECT_FALSE(largest->hasContent());
}

}  // namespace
}  // namespace TorqEngine
