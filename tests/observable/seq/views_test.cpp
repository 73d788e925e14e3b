/*
 * Puts each view through random edits of its source and compares it after every edit with a simple
 * second way of getting the same content. A row of the table pairs a function that makes the view
 * with one that tells what it must hold: `fresh` computes that from the source's present values,
 * and `model` keeps a state of its own where the history matters. `viewCase` in view_check.h
 * drives each row with `makeSource` and `edit`, over several seeds. The expectations rely on the
 * values in a source being distinct, which `nextValue` provides.
 */
#include <algorithm>
#include <map>

#include "observable/seq/operators.h"
#include "observable/seq/shifted_index_seq.h"
#include "tests/observable/view_check.h"

namespace TorqEngine {
namespace {

using Values = std::vector<int>;
using Source = MutableSeq<int>;

// Every value is used once; its last digit is what filters and keys look at.
int nextValue(int digit) {
    // The counter is never reset, so the actual values depend on which cases ran before in the
    // same process. The first source gets 14, 21, 37, 42, 59. A digit outside 0 to 9 would break
    // uniqueness: 1 with digit 10 and 2 with digit 0 both give 20.
    static int made = 0;
    return ++made * 10 + digit;
}

Ref<Source> makeSource() {
    Values values;
    // The digits must differ, as `sortBy` refuses shared keys when a view is made and some rows
    // sort by digit. They are also mixed, so that filters on even values find both kinds.
    for (const int digit : {4, 1, 7, 2, 9}) values.push_back(nextValue(digit));
    return make<Source>(values);
}

// Makes one random change and returns a text for it, which `viewCase` strings together to show the
// way to a failure.
std::string edit(Source& source, std::mt19937& random) {
    // Gives 0 to `bound` - 1. The bound must be positive, because 0 would divide by zero; that is
    // why an empty source is dealt with before `below(count)`.
    const auto below = [&](int bound) { return static_cast<int>(random() % static_cast<unsigned>(bound)); };
    const auto any = [&] { return nextValue(below(10)); };
    const int count = source.count();
    // Additions are more frequent than removals, so beyond 12 elements a removal is forced to keep
    // the source small.
    switch (count > 12 ? 6 : below(10)) {
        case 0:
        case 1: {
            const int value = any();
            source.add(value);
            return "add " + toText(value);
        }
        case 2:
        case 3: {
            // `count + 1` makes the place after the last element possible, and keeps the bound
            // positive for an empty source.
            const int idx = below(count + 1), value = any();
            source.insert(idx, value);
            return "insert " + toText(idx) + " " + toText(value);
        }
        case 4:
        case 5: {
            if (count == 0) return "nothing";
            // One update in three writes back the value that is already there. The source tells of
            // it like any other update, and views must cope with an old value that equals the new
            // one.
            const int idx = below(count), value = below(3) ? any() : source.at(idx);
            source.update(idx, value);
            return "update " + toText(idx) + " " + toText(value);
        }
        case 6:
        case 7:
        case 8: {
            if (count == 0) return "nothing";
            const int idx = below(count);
            // Removes by index or by value. As no value occurs twice in the source, both take out
            // the element at `idx`, and the text below fits either way.
            if (below(2))
                source.removeAt(idx);
            else
                source.remove(source.at(idx));
            return "remove " + toText(idx);
        }
        default: {
            if (below(4) == 0) {
                source.clear();
                return "clear";
            }
            // Between 0 and 8 new values, so the content may grow, shrink, keep its length or
            // vanish in one call.
            Values values(below(9));
            for (int& value : values) value = any();
            source.replaceWith(values);
            return "replace with " + toText(values.size());
        }
    }
}

// What the view must hold, computed afresh from the source's values.
template <class F>
auto fresh(F compute) {
    // The outer function takes the source once; the inner one reads it anew at each call.
    // `compute` gets its own copy of the values and may change it in place.
    return [compute](const Ref<Source>& source) {
        return [source, compute] { return compute(Mirror<Seq<int>>::read(*source)); };
    };
}

Values filtered(Values values, auto passes) {
    std::erase_if(values, [&](int value) { return !passes(value); });
    return values;
}
Values sorted(Values values) {
    std::sort(values.begin(), values.end());
    return values;
}
// The elements from `from` up to but not including `to`, with both ends drawn into the range. With
// three values, (-1, 1000) gives all three; with one value, (2, 5) gives nothing, because the
// lower bound for `to` is the corrected `from`.
Values part(const Values& values, int from, int to) {
    const int size = static_cast<int>(values.size());
    from = std::clamp(from, 0, size);
    return {values.begin() + from, values.begin() + std::clamp(to, from, size)};
}
// Views of a single value are empty when the source is, so `pick` is not called then and may rely
// on a first element.
Values one(const Values& values, auto pick) { return values.empty() ? Values{} : Values{pick(values)}; }

int digit(int value) { return value % 10; }
// Depends on the last digit alone, since `nextValue` adds it to a multiple of ten.
bool even(int value) { return value % 2 == 0; }
int same(int value) { return value; }

// A model that takes note of each change of the source.
template <class State>
auto model(State start, std::function<void(State&, const Ref<Source>&, char, int, int, int)> change,
           std::function<Values(const State&)> content) {
    // `viewCase` calls this before it makes the view, so the model starts from the same content
    // and hears each change from then on.
    return [=](const Ref<Source>& source) {
        struct Notes {
            State state;
            Ref<Registration> registration;
        };
        const auto notes = std::make_shared<Notes>(Notes{start, {}});
        // The elements already there are played in as additions from left to right, so `change`
        // needs no separate start.
        for (int i = 0; i < source->count(); ++i) change(notes->state, source, '+', i, source->at(i), 0);
        // The listener gets a bare pointer because `Notes` holds its registration: a shared
        // pointer in the listener would close a circle and keep the notes alive forever. The
        // function returned below owns them.
        const auto note = [=, notes = notes.get()](char kind) {
            return [=](int idx, int newValue, int oldValue) {
                change(notes->state, source, kind, idx, newValue, oldValue);
            };
        };
        // Brings the three kinds of event into one form, with 0 for the value an addition or a
        // removal lacks.
        notes->registration = BulkChangeExtension::register_(
            *source, [note = note('+')](int idx, int value) { note(idx, value, 0); },
            [note = note('-')](int idx, int value) { note(idx, 0, value); }, note('='));
        return [notes, content] { return content(notes->state); };
    };
}

// `mapWithIndex` uses the index an element had when it arrived or was updated, and later shifts
// don't change the result. From 14, 21 come 4, 1001; inserting 37 at the front gives 7, 4, 1001,
// although 21 is now at index 2. The source's present values can't tell that.
const auto mappedByArrival = model<Values>(
    {},
    [](Values& made, const Ref<Source>&, char kind, int idx, int newValue, int) {
        if (kind == '+') made.insert(made.begin() + idx, idx * 1000 + digit(newValue));
        if (kind == '-') made.erase(made.begin() + idx);
        if (kind == '=') made[idx] = idx * 1000 + digit(newValue);
    },
    [](const Values& made) { return made; });

// One element a key: the latest; it leaves only when it is removed itself.
const auto latestByDigit = model<std::map<int, int>>(
    {},
    [](std::map<int, int>& shown, const Ref<Source>&, char kind, int, int newValue, int oldValue) {
        // An update within the same digit needs no removal, because the assignment below
        // overwrites the entry.
        if (kind != '+' && (kind == '-' || digit(newValue) != digit(oldValue))) {
            const auto old = shown.find(digit(oldValue));
            // An element that has been displaced leaves without effect. If 24 arrives after 14, 24
            // is shown for the digit 4: removing 14 changes nothing, while removing 24 empties the
            // place, and 14 does not return even if it is still in the source.
            if (old != shown.end() && old->second == oldValue) shown.erase(old);
        }
        if (kind != '-') shown[digit(newValue)] = newValue;
    },
    [](const std::map<int, int>& shown) {
        Values values;
        // The map runs through its keys in ascending order, which is the order the sorted view
        // must have.
        for (const auto& [key, value] : shown) values.push_back(value);
        return values;
    });

// Fixes the type the view is seen as, so that a row need only give a name and two functions.
template <class Make, class Expect>
ViewCase<Source> view(std::string name, Make make, Expect expect) {
    return viewCase<Seq<int>, Source>(std::move(name), make, expect);
}
template <class Make, class Expect>
ViewCase<Source> flag(std::string name, Make make, Expect expect) {
    return viewCase<Seq<bool>, Source>(std::move(name), make, expect);
}

// Starts with the first two elements and changes the range before anybody listens, so the rows
// test how a slice follows its source after the move. `expandBy(4)` makes it six long, and
// `contractTo(1)` leaves one.
Ref<Seq<int>> window(const Ref<Source>& source, auto move) {
    const auto slice = Observable::slice(source, 0, 2);
    move(*slice);
    return slice;
}

// Views whose order is random or depends on the order of arrival, such as `shuffle` and
// `fuzzyFlatten`, are wrapped in `sortBy` and compared with the sorted values. Names must differ,
// since the test names are made from them.
const ViewCase<Source> views[] = {
    view(
        "map", [](auto s) { return Observable::map(s, digit); }, fresh([](Values v) {
            for (int& value : v) value = digit(value);
            return v;
        })),
    view(
        "mapWithIndex",
        [](auto s) { return Observable::mapWithIndex(s, [](int i, int v) { return i * 1000 + digit(v); }); },
        mappedByArrival),
    view(
        "filterBy", [](auto s) { return Observable::filterBy(s, even); },
        fresh([](Values v) { return filtered(v, even); })),
    view(
        "mapWithFilter", [](auto s) { return Observable::mapWithFilter(s, even, [](int v) { return v / 10; }); },
        fresh([](Values v) {
            // The filter has to come before the division, which cuts off the digit it looks at: 42
            // would become 4 and 21 would become 2, and both would pass.
            v = filtered(v, even);
            for (int& value : v) value /= 10;
            return v;
        })),
    view(
        "sortBy", [](auto s) { return Observable::sortBy(s, same); }, fresh(sorted)),
    view(
        "sortBy descending", [](auto s) { return Observable::sortBy(s, same, false); }, fresh([](Values v) {
            v = sorted(v);
            std::reverse(v.begin(), v.end());
            return v;
        })),
    view(
        "sortBy comparer",
        [](auto s) {
            // Orders by a number that has little to do with the size of the value, and falls back
            // on the value so that no two elements compare as equal. 77 gives 0, while 14 and 81
            // both give 1, so the order is 77, 14, 81.
            return Observable::sortBy(
                s, same, [](int a, int b) { return a / 10 % 7 != b / 10 % 7 ? a / 10 % 7 - b / 10 % 7 : a - b; });
        },
        fresh([](Values v) {
            std::sort(v.begin(), v.end(),
                      [](int a, int b) { return std::pair(a / 10 % 7, a) < std::pair(b / 10 % 7, b); });
            return v;
        })),
    view(
        "sortBy two keys", [](auto s) { return Observable::sortBy(s, digit, same); }, fresh([](Values v) {
            std::sort(v.begin(), v.end(), [](int a, int b) { return std::pair(digit(a), a) < std::pair(digit(b), b); });
            return v;
        })),
    view(
        "sortBy three keys descending", [](auto s) { return Observable::sortBy(s, even, digit, same, false); },
        fresh([](Values v) {
            // Descending holds for all three keys, not just the first: 14, 21, 37, 42 become 14,
            // 42, 37, 21, with the even ones in front.
            std::sort(v.begin(), v.end(),
                      [](int a, int b) { return std::tuple(even(a), digit(a), a) > std::tuple(even(b), digit(b), b); });
            return v;
        })),
    view(
        "sortBy shared keys", [](auto s) { return Observable::sortBy(s, digit); }, latestByDigit),
    view(
        "inverse", [](auto s) { return Observable::inverse(s); }, fresh([](Values v) {
            std::reverse(v.begin(), v.end());
            return v;
        })),
    view(
        "enforceOrder", [](auto s) { return Observable::enforceOrder(s); }, fresh([](Values v) { return v; })),
    view(
        "shuffle", [](auto s) { return Observable::sortBy(Observable::shuffle(s), same); }, fresh(sorted)),
    view(
        "castTo",
        [](auto s) {
            // Turns the wider type back into int, because the rows made by `view` expect a
            // `Seq<int>`.
            return Observable::map(Observable::castTo<std::int64_t>(s),
                                   [](std::int64_t v) { return static_cast<int>(v); });
        },
        fresh([](Values v) { return v; })),
    view(
        "fuzzyFlatten",
        [](auto s) {
            const auto odd = [](int value) { return !even(value); };
            // Each value is in exactly one half, so together they hold the whole source. An update
            // from an even to an odd value makes it leave one half and enter the other.
            const auto halves = make<MutableSeq<Ref<Seq<int>>>>(
                std::vector{Observable::filterBy(s, even), Observable::filterBy(s, odd)});
            return Observable::sortBy(Observable::fuzzyFlatten(halves), same);
        },
        fresh(sorted)),
    view(
        "slice", [](auto s) { return Observable::slice(s, 2, 5); }, fresh([](Values v) { return part(v, 2, 5); })),
    view(
        "slice without length", [](auto s) { return Observable::slice(s, 3, 1); },
        fresh([](Values) { return Values{}; })),
    view(
        "slice moved", [](auto s) { return window(s, [](auto& w) {
                                        // The second number is an end, not a length: from -2 to 4
                                        // covers indexes 0 to 3, while four elements counted from
                                        // -2 would stop after index 1.
                                        w.setRange({-2, 4});
                                    }); },
        fresh([](Values v) { return part(v, 0, 4); })),
    view(
        "slice expanded", [](auto s) { return window(s, [](auto& w) { w.expandBy(4); }); },
        fresh([](Values v) { return part(v, 0, 6); })),
    view(
        "slice contracted", [](auto s) { return window(s, [](auto& w) { w.contractTo(1); }); },
        fresh([](Values v) { return part(v, 0, 1); })),
    view(
        "paged", [](auto s) { return Observable::paged(s, 3); }, fresh([](Values v) { return part(v, 0, 3); })),
    view(
        "takeLeft", [](auto s) { return Observable::takeLeft(s, 4); }, fresh([](Values v) { return part(v, 0, 4); })),
    view(
        "takeRight", [](auto s) { return Observable::takeRight(s, 4); },
        fresh([](Values v) { return part(v, static_cast<int>(v.size()) - 4, 1000); })),
    view(
        "takeRight of nothing", [](auto s) { return Observable::takeRight(s, 0); },
        fresh([](Values) { return Values{}; })),
    view(
        "takeFirst", [](auto s) { return Observable::takeFirst(s); },
        fresh([](Values v) { return one(v, [](auto& all) { return all.front(); }); })),
    view(
        "takeLast", [](auto s) { return Observable::takeLast(s); },
        fresh([](Values v) { return one(v, [](auto& all) { return all.back(); }); })),
    view(
        "join", [](auto s) { return Observable::join(s, Observable::filterBy(s, even), s); }, fresh([](Values v) {
            // The source feeds the joined view three times, so one edit can change it in three
            // places, each shifted by the length of what stands before it. 14, 21 give 14, 21, 14,
            // 14, 21.
            Values joined = v;
            for (const int value : filtered(v, even)) joined.push_back(value);
            joined.insert(joined.end(), v.begin(), v.end());
            return joined;
        })),
    view(
        "join of different types",
        [](auto s) {
            const auto joined = Observable::join<std::int64_t>(s, Observable::any(s, even));
            return Observable::map(joined, [](std::int64_t v) { return static_cast<int>(v); });
        },
        fresh([](Values v) {
            // The flag comes last, as 1 or 0, and is there for an empty source as well.
            v.push_back(std::any_of(v.begin(), v.end(), even));
            return v;
        })),
    view(
        "append and prepend", [](auto s) { return Observable::prepend(Observable::append(s, 3), 5); },
        fresh([](Values v) {
            v.insert(v.begin(), 5);
            v.push_back(3);
            return v;
        })),
    view(
        "padRight",
        [](auto s) {
            return Observable::padRight(
                s, [] { return -1; }, 6);
        },
        fresh([](Values v) {
            // Padding sets a least length and doesn't cut: a source with more than six elements
            // stays whole, unlike with `toFixedLength`.
            if (v.size() < 6) v.resize(6, -1);
            return v;
        })),
    view(
        "padLeft",
        [](auto s) {
            return Observable::padLeft(
                s, [] { return -1; }, 6);
        },
        fresh([](Values v) {
            while (v.size() < 6) v.insert(v.begin(), -1);
            return v;
        })),
    view(
        "paddings of another type",
        [](auto s) {
            const auto half = [] { return 0.5f; };
            const auto padded = Observable::padRight<double>(Observable::padLeft<double>(s, half, 4), half, 6);
            // Doubling turns the padding of 0.5 into a whole 1; a plain cast would make it 0. A
            // source of just 14 gives 1, 1, 1, 28, 1, 1: filled up to four on the left, then to
            // six on the right.
            return Observable::map(padded, [](double v) { return static_cast<int>(v * 2); });
        },
        fresh([](Values v) {
            for (int& value : v) value *= 2;
            while (v.size() < 4) v.insert(v.begin(), 1);
            if (v.size() < 6) v.resize(6, 1);
            return v;
        })),
    view(
        "toFixedLength", [](auto s) { return Observable::toFixedLength(s, 6, [](int i) { return -i; }); },
        fresh([](Values v) {
            // The filler depends on the index it stands at: 14, 21 become 14, 21, -2, -3, -4, -5.
            // Longer sources are cut to six.
            for (int i = static_cast<int>(v.size()); i < 6; ++i) v.push_back(-i);
            return part(v, 0, 6);
        })),
    view(
        "ShiftedIndexSeq", [](auto s) { return Observable::sortBy(make<ShiftedIndexSeq<int>>(s, 2), same); },
        fresh(sorted)),
    view(
        "reduce", [](auto s) { return Observable::reduce(s, [](int a, int b) { return a * 3 + b; }); },
        fresh([](Values v) {
            // The function depends on the order, so a view that combined the elements in another
            // order would be found out: 14, 21 give 63, but 21, 14 give 77.
            return one(v, [](auto& all) {
                int result = all[0];
                for (std::size_t i = 1; i < all.size(); ++i) result = result * 3 + all[i];
                return result;
            });
        })),
    view(
        "countBy", [](auto s) { return Observable::countBy(s, even); },
        fresh([](Values v) { return Values{static_cast<int>(filtered(v, even).size())}; })),
    view(
        "max", [](auto s) { return Observable::max(s, same); },
        fresh([](Values v) { return one(v, [](auto& all) { return *std::max_element(all.begin(), all.end()); }); })),
    view(
        "map of a single value", [](auto s) { return Observable::map(Observable::takeFirst(s), digit); },
        fresh([](Values v) { return one(v, [](auto& all) { return digit(all[0]); }); })),
    flag(
        "any", [](auto s) { return Observable::any(s, [](int v) { return digit(v) > 7; }); }, fresh([](Values v) {
            // Holds one element even for an empty source, and that is false; `all` below answers
            // true then.
            return std::vector<bool>{std::any_of(v.begin(), v.end(), [](int value) { return digit(value) > 7; })};
        })),
    flag(
        "all", [](auto s) { return Observable::all(s, [](int v) { return digit(v) < 8; }); }, fresh([](Values v) {
            return std::vector<bool>{std::all_of(v.begin(), v.end(), [](int value) { return digit(value) < 8; })};
        })),
    view(
        "a chain",
        [](auto s) { return Observable::map(Observable::sortBy(Observable::filterBy(s, even), digit, same), digit); },
        fresh([](Values v) {
            // Sorting the digits at the end matches the view, which sorts by digit before it maps:
            // 14, 42 become 42, 14 and then 2, 4.
            v = filtered(v, even);
            for (int& value : v) value = digit(value);
            return sorted(v);
        })),
};

class SeqViews : public ::testing::TestWithParam<ViewCase<Source>> {};

TEST_P(SeqViews, followTheirSource) { GetParam().check({makeSource, edit}); }

INSTANTIATE_TEST_SUITE_P(All, SeqViews, ::testing::ValuesIn(views), [](const auto& info) {
    std::string name = info.param.name;
    // GoogleTest doesn't accept spaces in the names of parameterised tests. Other special
    // characters in a row's name would need the same treatment.
    std::replace(name.begin(), name.end(), ' ', '_');
    return name;
});

}  // namespace
}  // namespace TorqEngine
