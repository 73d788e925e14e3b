#pragma once

#include <numeric>

#include "observable/bulk_change_extension.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// Several sequences one after the other. One change can reach more than one of them, and they show it before they tell:
// so it keeps what they have told.
template <class V>
class ConcatedSeq final : public StoredSeq<V> {
public:
    explicit ConcatedSeq(const std::vector<Ref<Seq<V>>>& sources) {
        std::vector<Itor<V>> walks;
        for (std::size_t i = 0; i < sources.size(); ++i) {
            walks.push_back(sources[i]->itor());
            counts_.push_back(sources[i]->count());
            registrations_.push_back(BulkChangeExtension::register_(
                *sources[i],
                [this, i](int idx, const V& value) {
                    const int place = start(i) + idx;
                    ++counts_[i];
                    this->insert(place, value);
                },
                [this, i](int idx, const V&) {
                    const int place = start(i) + idx;
                    --counts_[i];
                    this->removeAt(place);
                },
                [this, i](int idx, const V& newValue, const V&) { this->update(start(i) + idx, newValue); }));
        }
        ConcatedEnumeratorCV<V> all(std::move(walks));
        while (all.moveNext()) this->add(all.current());
    }

private:
    int start(std::size_t source) const { return std::accumulate(counts_.begin(), counts_.begin() + source, 0); }

    std::vector<int> counts_;  // how many elements are each source's
    std::vector<Ref<Registration>> registrations_;
};

}  // namespace observable
}  // namespace TorqEngine
