#pragma once

#include <numeric>

#include "core/random.h"
#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// A sequence in a random order that is drawn once. What comes later gets a random place; everything else stays where it
// is.
template <class V>
class ShuffledSeq final : public StoredSeq<V>, private Follower<int, V> {
public:
    explicit ShuffledSeq(const Ref<Seq<V>>& source) {
        std::vector<int> origins(source->count());  // for each place the source's index
        std::iota(origins.begin(), origins.end(), 0);
        random_.shuffle(origins);
        places_.resize(origins.size());
        for (const int origin : origins) {
            places_[origin] = this->count();
            this->add(source->at(origin));
        }
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const int& idx, const V& newValue) override {
        this->checked(idx, places_.size() + 1);
        const int place = static_cast<int>(random_.below(this->count() + 1));
        for (int& other : places_) other += other >= place;
        places_.insert(places_.begin() + idx, place);
        this->insert(place, newValue);
    }
    void handleRemoved(const int& idx, const V&) override {
        const int place = places_[this->checked(idx, places_.size())];
        places_.erase(places_.begin() + idx);
        for (int& other : places_) other -= other > place;
        this->removeAt(place);
    }
    void handleUpdated(const int& idx, const V& newValue, const V&) override {
        this->update(places_[this->checked(idx, places_.size())], newValue);
    }

    Random random_{"shuffle"};
    std::vector<int> places_;  // for each element of the source its place here
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
