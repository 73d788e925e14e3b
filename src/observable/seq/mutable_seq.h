#pragma once

#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// The live list that everybody may change. Controllers keep the game's records in it, screens what they show.
template <class V>
class MutableSeq final : public StoredSeq<V> {
    using Base = StoredSeq<V>;

public:
    MutableSeq() = default;
    template <class Values>
    explicit MutableSeq(const Values& values) {
        this->addRange(values);
    }

    using Base::add;
    using Base::addRange;
    using Base::clear;
    using Base::clearUntilRemaining;
    using Base::indexOf;
    using Base::insert;
    using Base::remove;
    using Base::removeAt;
    using Base::replaceWith;
    using Base::update;
};

}  // namespace observable
}  // namespace TorqEngine
