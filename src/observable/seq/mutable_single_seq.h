#pragma once

#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// A live value that everybody may set, or take away again with `unSet`.
template <class V>
class MutableSingleSeq final : public SingleSeqMutation<V> {
public:
    MutableSingleSeq() = default;
    explicit MutableSingleSeq(V content) { this->setContent(std::move(content)); }

    using SingleSeqMutation<V>::setContent;
    using SingleSeqMutation<V>::unSet;
};

}  // namespace observable
}  // namespace TorqEngine
