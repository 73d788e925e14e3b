#pragma once

#include "core/pair.h"
#include "observable/seq/told_seq.h"

namespace TorqEngine {
inline namespace observable {

// A part of a sequence that can be moved along it.
template <class V>
class Range : public Seq<V> {
public:
    virtual Event<>& onRangeChanged() const = 0;
    virtual Event<>& onMaxChanged() const = 0;  // the source has grown or shrunk
    virtual Pair<int, int> range() const = 0;
    virtual void setRange(Pair<int, int> range) = 0;
    virtual int max() const = 0;  // how far a range can reach
};

// A window over a sequence: the elements from the range's start up to but not including its end, as far as the source
// reaches. It stays filled while the source changes, and can be moved and resized. Its listeners may do both: so they
// hear of each step when it is complete.
template <class V>
class SlicedSeq : public StoredSeq<V, Range<V>>, private Follower<int, V> {
public:
    SlicedSeq(const Ref<Seq<V>>& source, Pair<int, int> range) : source_(make<ToldSeq<V>>(source)) {
        setRange(range);
        registration_ = this->follow(*source_, this);
    }

    using StoredSeq<V, Range<V>>::indexOf;

    Pair<int, int> range() const override { return range_; }
    void setRange(Pair<int, int> range) override;
    int size() const { return range_.b - range_.a; }
    int max() const override { return source_->count(); }

    // Move the end alone, without `onRangeChanged`.
    void expandTo(int index);
    void expandBy(int size) { expandTo(range_.b + size); }
    void contractTo(int index);
    void contractBy(int size) { contractTo(range_.b - size); }

    Event<>& onRangeChanged() const override { return rangeChanged_; }
    Event<>& onMaxChanged() const override { return maxChanged_; }

protected:
    // After the window has followed the source's growing or shrinking: the place to move it.
    virtual void adjust() {}

private:
    void handleAdded(const int& idx, const V& newValue) override;
    void handleRemoved(const int& idx, const V& oldValue) override;
    void handleUpdated(const int& idx, const V& newValue, const V&) override {
        if (idx >= range_.a && idx < range_.b) this->update(idx - range_.a, newValue);
    }
    // The source has grown or shrunk, and `step` brings the window along.
    template <class Step>
    void resized(const Step& step) {
        Failures failures;
        failures.attempt([&] { this->events.together(step); });
        failures.attempt([this] { adjust(); });
        failures.attempt([this] { maxChanged_.fire(); });
        failures.rethrow();
    }

    Ref<Seq<V>> source_;
    Pair<int, int> range_{0, 0};
    mutable SmartEvent<> rangeChanged_{this};
    mutable SmartEvent<> maxChanged_{this};
    Ref<Registration> registration_;
};

template <class V>
void SlicedSeq<V>::setRange(Pair<int, int> range) {
    const auto pin = this->weak_from_this().lock();
    const int start = std::max(range.a, 0);
    range_ = {start, std::max(range.b, start)};
    std::vector<V> shown;
    for (int i = start; i < std::min(range_.b, max()); ++i) shown.push_back(source_->at(i));
    Failures failures;
    failures.attempt([&] { this->events.together([&] { this->replaceWith(shown); }); });
    failures.attempt([&] { rangeChanged_.fire(); });
    failures.rethrow();
}

template <class V>
void SlicedSeq<V>::expandTo(int index) {
    if (index < range_.b) throw ArgumentError("Invalid index");
    const int from = std::exchange(range_.b, index);
    this->events.together([&] {
        for (int i = from; i < std::min(index, max()); ++i) this->add(source_->at(i));
    });
}

template <class V>
void SlicedSeq<V>::contractTo(int index) {
    if (index < range_.a || index > range_.b) throw ArgumentError("Invalid index");
    range_.b = index;
    this->events.together([&] { this->clearUntilRemaining(size()); });
}

template <class V>
void SlicedSeq<V>::handleAdded(const int& idx, const V& newValue) {
    resized([&] {
        if (size() == 0 || idx >= range_.b || range_.a >= max()) return;
        if (this->count() == size()) this->removeAt(size() - 1);
        if (idx < range_.a)
            this->insert(0, source_->at(range_.a));
        else
            this->insert(idx - range_.a, newValue);
    });
}

template <class V>
void SlicedSeq<V>::handleRemoved(const int& idx, const V&) {
    resized([&] {
        if (this->count() == 0 || idx >= range_.b) return;
        this->removeAt(std::max(idx - range_.a, 0));
        if (max() >= range_.b) this->add(source_->at(range_.b - 1));
    });
}

// The first elements of a sequence.
template <class V>
class TakeLeft final : public SlicedSeq<V> {
public:
    TakeLeft(const Ref<Seq<V>>& source, int takeAmount) : SlicedSeq<V>(source, {0, takeAmount}) {}
};

// The last elements of a sequence: a window that moves along with the source's end.
template <class V>
class TakeRight final : public SlicedSeq<V> {
public:
    TakeRight(const Ref<Seq<V>>& source, int takeAmount)
        : SlicedSeq<V>(source, endOf(source->count(), takeAmount)), takeAmount_(takeAmount) {}

private:
    static Pair<int, int> endOf(int count, int takeAmount) { return {count - std::clamp(takeAmount, 0, count), count}; }
    void adjust() override { this->setRange(endOf(this->max(), takeAmount_)); }

    int takeAmount_;
};

}  // namespace observable
}  // namespace TorqEngine
