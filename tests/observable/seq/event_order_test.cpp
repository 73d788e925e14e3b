/*
 * A table of cases drives one parameterized test: a row names the starting letters, the view made
 * over them, the edits, and the exact events and content expected. The test attaches its listeners
 * and a mirror before it runs the edits, so whatever the view tells from then on ends up in one
 * log, in order. Views with a range also note when the range or its maximum changes. The small
 * makers ahead of the table build the views that rows share.
 */
#include "observable/seq/operators.h"
#include "observable/seq/shifted_index_seq.h"
#include "tests/observable/change_log.h"
#include "tests/observable/view_check.h"

namespace TorqEngine {
namespace {

using Texts = std::vector<std::string>;
using Letters = MutableSeq<std::string>;
using View = Ref<Seq<std::string>>;

// A view over some letters, what happens to them, and what a listener of the view hears: "+1 b" for an addition, "-1 b"
// for a removal, "=1 c<b" for c in place of b.
struct Case {
    // Becomes part of the test's name, so it must be unique and consist of letters, digits or
    // underscores.
    const char* name;
    Texts letters;
    std::function<View(const Ref<Letters>&)> make;
    // Gets the view as well, so that a row can move a window or turn a page instead of changing
    // the letters.
    std::function<void(Letters&, const View&)> edit;
    // Besides changes of content this holds "range" and "max" where a window tells of them.
    const char* events;
    const char* content;
};

// GoogleTest finds this by the type's namespace and prints the row's name instead of its raw
// bytes.
void PrintTo(const Case& row, std::ostream* out) { *out << row.name; }

const auto itself = [](const Ref<Letters>& letters) -> View { return letters; };
const auto sorted = [](const Ref<Letters>& letters) -> View {
    // The key is the second character, and values with the same key share one place: while q1 is
    // in the view, adding s1 and then removing q1 gives just "=1 s1<q1".
    return Observable::sortBy(letters, [](const std::string& name) { return name[1]; });
};
const auto padded = [](bool left) {
    return [left](const Ref<Letters>& letters) -> View {
        // Numbering the fillers shows when each was made. Three are there at first, p0 to p2; with
        // x and y added and x removed again, the new p3 goes right behind y, before the older p2.
        const auto pad = [made = 0]() mutable { return "p" + toText(made++); };
        return left ? Observable::padLeft(letters, pad, 3) : Observable::padRight(letters, pad, 3);
    };
};
const auto fixed = [](const Ref<Letters>& letters) -> View {
    // The filler depends on its place alone, so d1 comes back whenever place 1 falls vacant. The
    // length stays 3, and the view tells of updates only.
    return Observable::toFixedLength(letters, 3, [](int i) { return "d" + toText(i); });
};
// Additions and removals are told at the end only, and the rest as updates: x put before p, q, r
// overwrites three places and then adds r at place 3.
const auto ordered = [](const Ref<Letters>& letters) -> View { return Observable::enforceOrder(letters); };
// Places count from the other end: with four letters, removing the one at 0 is told as a removal
// at 3.
const auto inversed = [](const Ref<Letters>& letters) -> View { return Observable::inverse(letters); };
const auto slice = [](int from, int to) {
    // The end is exclusive: 2 to 5 over a to f shows c, d, e. When x is inserted in front, e
    // leaves before b enters, so the view does not grow beyond its three places.
    return [=](const Ref<Letters>& letters) -> View { return Observable::slice(letters, from, to); };
};
const auto paged = [](const Ref<Letters>& letters) -> View { return Observable::paged(letters, 2); };
// The window follows the end: when e joins a to d, the places are overwritten with c, d, e and the
// range moves along.
const auto right = [](const Ref<Letters>& letters) -> View { return Observable::takeRight(letters, 3); };
const auto shifted = [](int start) {
    return [=](const Ref<Letters>& letters) -> View { return make<ShiftedIndexSeq<std::string>>(letters, start); };
};
const auto longest = [](const Ref<Letters>& letters) -> View {
    // Among equally long texts the first one counts, so dd put in front of bb takes over, while
    // removing bb afterwards tells nothing.
    return Observable::max(letters, [](const std::string& text) { return text.size(); });
};

// The makers used here must be defined earlier in the file, as namespace-scope objects are
// initialized in that order. Edits joined by commas run from left to right, which the expected
// events rely on.
const Case cases[] = {
    {"add", {}, itself, [](auto& l, auto) { l.add("x"); }, "+0 x", "x"},
    {"insert", {"a", "b"}, itself, [](auto& l, auto) { l.insert(0, "x"), l.insert(3, "y"); }, "+0 x, +3 y", "x a b y"},
    {"updateWithAnEqualValue", {"a", "b"}, itself, [](auto& l, auto) { l.update(1, "b"); }, "=1 b<b", "a b"},
    {"removeTakesTheFirst", {"a", "b", "c", "b"}, itself, [](auto& l, auto) { l.remove("b"); }, "-1 b", "a c b"},
    {"clear", {"a", "b", "c"}, itself, [](auto& l, auto) { l.clear(); }, "-2 c, -1 b, -0 a", ""},
    {"clearUntilRemaining",
     {"a", "b", "c"},
     itself,
     [](auto& l, auto) { l.clearUntilRemaining(5), l.clearUntilRemaining(1); },
     "-2 c, -1 b",
     "a"},
    {"replaceWithFewer",
     {"a", "b", "c"},
     itself,
     [](auto& l, auto) {
         // Places that both contents have are updated first; what is left over is then removed, or
         // added in the next row.
         l.replaceWith({"x", "y"});
     },
     "=0 x<a, =1 y<b, -2 c",
     "x y"},
    {"replaceWithMore",
     {"a"},
     itself,
     [](auto& l, auto) {
         l.replaceWith({"x", "y", "z"});
     },
     "=0 x<a, +1 y, +2 z",
     "x y z"},

    {"mappedOnce",
     {"x", "y"},
     [](auto& l) {
         // The index is the one at the time of mapping: y keeps "1y" although the insertion of z
         // moves it to place 2.
         return Observable::mapWithIndex(l, [](int i, const std::string& text) { return toText(i) + text; });
     },
     [](auto& l, auto) { l.insert(0, "z"), l.remove("x"); },
     "+0 0z, -1 0x",
     "0z 1y"},
    {"filteredPlaces",
     {"a", "B", "c"},
     [](auto& l) { return Observable::filterBy(l, [](const std::string& text) { return text > "Z"; }); },
     [](auto& l, auto) {
         // Capitals are filtered out, so their coming and going tells nothing. Turning c into C is
         // a removal, D into d an addition, and C into D no event at all.
         l.remove("B"), l.insert(0, "X"), l.insert(2, "b"), l.update(3, "C"), l.update(3, "D"), l.update(3, "d"),
             l.update(3, "d");
     },
     "+1 b, -2 c, +2 d, =2 d<d",
     "a b d"},

    {"sorted",
     {"p3", "q1"},
     sorted,
     [](auto& l, auto) { l.add("r2"), l.update(0, "p0"), l.add("s1"), l.remove("q1"), l.remove("s1"); },
     "+1 r2, -2 p3, +0 p0, =1 s1<q1, -1 s1",
     "p0 r2"},
    {"sortedWithTheSameKey", {"a1", "b2"}, sorted, [](auto& l, auto) { l.update(1, "c2"); }, "=1 c2<b2", "a1 c2"},
    {"sortedToTheSamePlace", {"a1", "b5"}, sorted, [](auto& l, auto) { l.update(1, "b6"); }, "-1 b5, +1 b6", "a1 b6"},
    {"inversed",
     {"a", "b", "c"},
     inversed,
     [](auto& l, auto) { l.add("d"), l.removeAt(0), l.update(1, "e"); },
     "+0 d, -3 a, =1 e<c",
     "d e b"},

    {"orderedInsertion",
     {"p", "q", "r"},
     ordered,
     [](auto& l, auto) { l.insert(0, "x"); },
     "=0 x<p, =1 p<q, =2 q<r, +3 r",
     "x p q r"},
    {"orderedRemoval",
     {"p", "q", "r", "s"},
     ordered,
     [](auto& l, auto) { l.remove("q"), l.remove("s"); },
     "-3 s, =2 s<r, =1 r<q, -2 s",
     "p r"},

    {"paddedAtTheEnd",
     {},
     padded(false),
     [](auto& l, auto) { l.add("x"), l.add("y"), l.remove("x"); },
     "=0 x<p0, =1 y<p1, -0 x, +1 p3",
     "y p3 p2"},
    {"paddedAndInsertedBefore",
     {"a", "b"},
     padded(false),
     [](auto& l, auto) { l.insert(0, "x"), l.insert(0, "y"); },
     "=0 x<a, =1 a<b, =2 b<p0, +0 y",
     "y x a b"},
    {"paddedInFront",
     {"a", "b"},
     padded(true),
     [](auto& l, auto) { l.insert(1, "x"), l.insert(0, "y"), l.removeAt(0), l.update(0, "z"), l.removeAt(0); },
     "=0 a<p0, =1 x<a, +0 y, -0 y, =0 z<a, -0 z, +0 p1",
     "p1 x b"},
    {"fixedLength",
     {"a"},
     fixed,
     [](auto& l, auto) { l.add("b"), l.remove("b"), l.insert(0, "c"), l.removeAt(0); },
     "=1 b<d1, =1 d1<b, =0 c<a, =1 a<d1, =0 a<c, =1 d1<a",
     "a d1 d2"},

    {"sliceOfChangesBefore",
     {"a", "b", "c", "d", "e", "f"},
     slice(2, 5),
     [](auto& l, auto) { l.insert(0, "x"), l.removeAt(0); },
     "-2 e, +0 b, max, -0 b, +2 e, max",
     "c d e"},
    {"sliceNotYetFull",
     {"a", "b"},
     slice(0, 3),
     [](auto& l, auto) { l.add("c"), l.add("d"), l.update(3, "e"); },
     "+2 c, max, max",
     "a b c"},
    {"sliceResized",
     {"a", "b", "c", "d"},
     slice(1, 2),
     [](auto&, auto view) {
         const auto window = as<SlicedSeq<std::string>>(view);
         // Growing and shrinking the window is told by its content alone; "range" appears once,
         // after setRange.
         window->expandBy(2), window->contractTo(2), window->setRange({0, 2});
         // The window now covers 0 to 2, so expanding to 1 and contracting to 3 both go the wrong
         // way and must throw.
         EXPECT_THROW(window->expandTo(1), ArgumentError);
         EXPECT_THROW(window->contractTo(3), ArgumentError);
     },
     "+1 c, +2 d, -2 d, -1 c, =0 a<b, +1 b, range",
     "a b"},
    {"pages",
     {"a", "b", "c", "d", "e"},
     paged,
     [](auto& l, auto view) {
         const auto pages = as<Paging<std::string>>(view);
         // Pages count from 1, and five letters make three of them. The third nextPage, page 0 and
         // page 4 are ignored rather than clamped: none leaves an event, and page 3 stays.
         pages->nextPage(), pages->nextPage(), pages->nextPage(), pages->setCurrentPage(0), pages->setCurrentPage(4);
         EXPECT_EQ(pages->currentPage(), 3);
         // With e gone, four letters fill only two pages, so the view falls back from page 3 to
         // page 2.
         l.remove("e");
         EXPECT_EQ(pages->currentPage(), 2);
         EXPECT_EQ(pages->maxPage(), 2);
     },
     "=0 c<a, =1 d<b, range, =0 e<c, -1 d, range, -0 e, +0 c, +1 d, range, max",
     "c d"},
    {"lastOnes",
     {"a", "b", "c", "d"},
     right,
     [](auto& l, auto) { l.add("e"); },
     "=0 c<b, =1 d<c, =2 e<d, range, max",
     "c d e"},

    {"turned",
     {"a", "b", "c", "d"},
     shifted(1),
     [](auto&, auto view) {
         const auto turned = as<ShiftedIndexSeq<std::string>>(view);
         // The argument is the new start, not a distance: from 1 to 3 takes two steps forward, and
         // -2 means 2 among four letters, one step back. A forward step adds at the end before it
         // removes in front, so the view briefly holds five.
         turned->shift(3), turned->shift(-2);
     },
     "+4 b, -0 b, +4 c, -0 c, -3 c, +0 c",
     "c d a b"},
    {"turnedWhileItChanges",
     {"a", "b", "c", "d"},
     shifted(2),
     [](auto& l, auto) { l.removeAt(0), l.insert(1, "x"), l.remove("d"), l.remove("c"); },
     "-2 a, +3 x, -1 d, -0 c",
     "b x"},

    {"theFirst",
     {"a", "b"},
     [](auto& l) { return Observable::takeFirst(l); },
     [](auto& l, auto) { l.insert(1, "x"), l.insert(0, "y"), l.clear(), l.add("z"); },
     "=0 y<a, -0 y, +0 z",
     "z"},
    {"theLast",
     {"a", "b", "c"},
     [](auto& l) { return Observable::takeLast(l); },
     [](auto& l, auto) { l.clear(); },
     "=0 b<c, =0 a<b, -0 a",
     ""},
    {"theLongest",
     {"a", "bb", "cc"},
     longest,
     [](auto& l, auto) { l.insert(0, "dd"), l.remove("bb"), l.add("eee"), l.update(3, "e"), l.update(0, "ff"); },
     "=0 dd<bb, =0 eee<dd, =0 dd<eee, =0 ff<dd",
     "ff"},
    {"folded",
     {"a", "b"},
     [](auto& l) {
         // A result that stays equal is not told: turning a into b leaves the maximum at b, so the
         // first event comes with c.
         return Observable::reduce(l, [](const std::string& a, const std::string& b) { return std::max(a, b); });
     },
     [](auto& l, auto) { l.update(0, "b"), l.add("c"), l.clear(), l.add("d"); },
     "=0 c<b, =0 b<c, -0 b, +0 d",
     "d"},
};

class SeqEvents : public ::testing::TestWithParam<Case> {};

TEST_P(SeqEvents, comeInTheirOrder) {
    const Case& row = GetParam();
    const auto letters = make<Letters>(row.letters);
    const View view = row.make(letters);
    ChangeLog log;
    log.follow("", *view);
    // Holds the registrations until the test ends, so that they still listen during the edits.
    RegistrationGroup moves;
    // Views without a range give nothing here and are followed by their content alone.
    if (const auto window = as<Range<std::string>>(view)) {
        moves += window->onRangeChanged().register_([&] { log.note("range"); });
        moves += window->onMaxChanged().register_([&] { log.note("max"); });
    }
    const Mirror<Seq<std::string>> mirror(*view);

    row.edit(*letters, view);

    EXPECT_EQ(log.take(), row.events);
    EXPECT_EQ(text(*view), row.content);
    // The mirror was filled before the edits, so it agrees with the view only if the events
    // account for each change.
    EXPECT_EQ(mirror.content, mirror.read(*view));
}

INSTANTIATE_TEST_SUITE_P(All, SeqEvents, ::testing::ValuesIn(cases), [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace TorqEngine
