#pragma once

#include <numeric>

#include "observable/bulk_change_extension.h"
#include "observable/seq/seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// Several sequences one after the other. It holds no elements: it reads its sources and passes their changes on at
// once, with the index moved by what stands before them.
template <class V>
class ConcatedSeq final : public SeqMutation<V> {
public:
    explicit ConcatedSeq(std::vector<Ref<Seq<V>>> sources);

    int count() const override {
        int sum = 0;
        for (const auto& source : sources_) sum += source->count();
        return sum;
    }
    V at(int idx) const override;
    Itor<V> itor() const override;

private:
    class Walk;

    // How many elements stand before a source, as far as listeners know. One change can reach several of the sources,
    // and some of them show it before they tell.
    int offset(std::size_t source) const { return std::accumulate(told_.begin(), told_.begin() + source, 0); }

    std::vector<Ref<Seq<V>>> sources_;
    std::vector<int> told_;  // for each source the number of elements that its events have told of
    std::vector<Ref<Registration>> registrations_;
};

template <class V>
ConcatedSeq<V>::ConcatedSeq(std::vector<Ref<Seq<V>>> sources) : sources_(std::move(sources)) {
    for (std::size_t i = 0; i < sources_.size(); ++i) {
        told_.push_back(sources_[i]->count());
        registrations_.push_back(BulkChangeExtension::register_(
            *sources_[i],
            [this, i](int idx, const V& value) {
                ++told_[i];
                this->events.onAdd(idx + offset(i), value);
            },
            [this, i](int idx, const V& value) {
                --told_[i];
                this->events.onRemove(idx + offset(i), value);
            },
            [this, i](int idx, const V& newValue, const V& oldValue) {
                this->events.onUpdate(idx + offset(i), newValue, oldValue);
            }));
    }
}

// An index beyond both ends is the first or the last source's to refuse.
template <class V>
V ConcatedSeq<V>::at(int idx) const {
    for (std::size_t i = 0; i + 1 < sources_.size(); ++i) {
        const int count = sources_[i]->count();
        if (idx < count) return sources_[i]->at(idx);
        idx -= count;
    }
    return sources_.back()->at(idx);
}

// Walks the sources' own walks, all begun at the same moment.
template <class V>
class ConcatedSeq<V>::Walk final : public IEnumeratorCV<V> {
public:
    explicit Walk(const std::vector<Ref<Seq<V>>>& sources) {
        for (const auto& source : sources) walks_.push_back(source->itor());
    }

    bool moveNext() override {
        for (; at_ < walks_.size(); ++at_)
            if (walks_[at_]->moveNext()) return true;
        return false;
    }
    V current() const override {
        if (at_ < walks_.size()) return walks_[at_]->current();
        throw Error("no current element");
    }

private:
    std::vector<Itor<V>> walks_;
    std::size_t at_ = 0;
};

template <class V>
Itor<V> ConcatedSeq<V>::itor() const {
    return std::make_unique<Walk>(sources_);
}

}  // namespace observable
}  // namespace TorqEngine
