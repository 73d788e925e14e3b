#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <random>
#include <string>
#include <vector>

#include "observable/monitors.h"
#include "observable/seq/seq.h"
#include "tests/core/log_capture.h"

namespace TorqEngine {

// A listener's copy of a collection: read once, and from then on kept up only by what the events say. Each kind of
// collection has its own, with `content` and a static `read`.
template <class Face>
class Mirror;

template <class V>
class Mirror<Seq<V>> {
public:
    using Content = std::vector<V>;

    explicit Mirror(const Seq<V>& seq)
        : content(read(seq)),
          registration(BulkChangeExtension::register_(
              seq,
              [this](int idx, const V& value) {
                  ASSERT_TRUE(idx >= 0 && idx <= size()) << "added at " << idx << " of " << size();
                  content.insert(content.begin() + idx, value);
              },
              [this](int idx, const V& value) {
                  ASSERT_TRUE(idx >= 0 && idx < size()) << "removed at " << idx << " of " << size();
                  EXPECT_EQ(V(content[idx]), value) << "removed at " << idx;
                  content.erase(content.begin() + idx);
              },
              [this](int idx, const V& newValue, const V& oldValue) {
                  ASSERT_TRUE(idx >= 0 && idx < size()) << "updated at " << idx << " of " << size();
                  EXPECT_EQ(V(content[idx]), oldValue) << "updated at " << idx;
                  content[idx] = newValue;
              })) {}

    static Content read(const Seq<V>& seq) {
        const Content walked(seq.begin(), seq.end());
        Content indexed;
        for (int i = 0; i < seq.count(); ++i) indexed.push_back(seq.at(i));
        EXPECT_EQ(walked, indexed);
        return indexed;
    }

    Content content;
    Ref<Registration> registration;

private:
    int size() const { return static_cast<int>(content.size()); }
};

// How the source of a view comes about and changes at random.
template <class Source>
struct SourceEdits {
    std::function<Ref<Source>()> make;
    std::function<std::string(Source&, std::mt19937&)> edit;
};

// One row in a table of views.
template <class Source>
struct ViewCase {
    std::string name;
    // Makes the view, follows it through random edits and lets go of it.
    std::function<void(const SourceEdits<Source>& edits)> check;
};

// `make` makes the view from its source. `expect` gets the source before the view exists, and answers with a function
// that tells at any time what the view must hold: computed afresh from the source, or by a plain model of its own where
// the content depends on what came before.
template <class Face, class Source, class Make, class Expect>
ViewCase<Source> viewCase(std::string name, Make make, Expect expect) {
    return {std::move(name), [=](const SourceEdits<Source>& edits) {
                const LogCapture quiet;
                for (unsigned seed = 0; seed < 16 && !::testing::Test::HasFailure(); ++seed) {
                    std::mt19937 random(seed);
                    const Ref<Source> source = edits.make();
                    std::string done;
                    // Changes the source again while the view has not heard of the last change yet.
                    const auto meddling = Observable::onAnyChange(*source, [&] {
                        while (seed % 2 == 1 && random() % 4 == 0) done += "(" + edits.edit(*source, random) + ") ";
                    });
                    int fired = 0;
                    const auto listening = Observable::onAnyChange(*source, [&] { ++fired; });
                    const auto expected = expect(source);
                    Ref<Face> view = make(source);
                    EXPECT_EQ(fired, 0) << "making a view changed its source";

                    Mirror<Face> mirror(*view);
                    ASSERT_EQ(mirror.content, expected()) << "as made";
                    std::weak_ptr<Face> watch = view;
                    for (int step = 0; step < 60; ++step) {
                        if (step == 30) view = nullptr;  // a listener's handle is enough to keep it going
                        done += edits.edit(*source, random) + "; ";
                        const auto held = watch.lock();
                        ASSERT_TRUE(held) << "gone while somebody listened";
                        const auto content = Mirror<Face>::read(*held);
                        ASSERT_EQ(content, expected()) << "the view has drifted from its source after " << done;
                        ASSERT_EQ(mirror.content, content)
                            << "the events don't tell what the view holds after " << done;
                    }
                    mirror.registration = nullptr;
                    EXPECT_TRUE(watch.expired()) << "nobody holds the view any more";
                    edits.edit(*source, random);
                }
            }};
}

}  // namespace TorqEngine
