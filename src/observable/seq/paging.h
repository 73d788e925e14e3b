#pragma once

#include "observable/seq/sliced_seq.h"

namespace TorqEngine {
inline namespace observable {

// A window that turns pages of one size, numbered from 1. When the source shrinks below the current page, it goes back
// to the last one.
template <class V>
class Paging final : public SlicedSeq<V> {
public:
    Paging(const Ref<Seq<V>>& source, int pageSize)
        : SlicedSeq<V>(source, {0, std::max(pageSize, 1)}), pageSize_(std::max(pageSize, 1)) {}

    int maxPage() const { return toPageIdx(this->max()); }
    int currentPage() const { return toPageIdx(this->range().b); }
    // Ignores pages that don't exist.
    void setCurrentPage(int page) {
        if (page >= 1 && page <= maxPage() && page != currentPage())
            this->setRange({pageSize_ * (page - 1), pageSize_ * page});
    }
    void nextPage() {
        if (this->range().b < this->max()) move(pageSize_);
    }
    void prevPage() {
        if (this->range().a > 0) move(-pageSize_);
    }
    // The page of the n-th element, counted from 1.
    int toPageIdx(int nthItem) const { return nthItem == 0 ? 1 : (nthItem + pageSize_ - 1) / pageSize_; }

private:
    void move(int distance) { this->setRange({this->range().a + distance, this->range().b + distance}); }
    void adjust() override {
        if (maxPage() < currentPage()) setCurrentPage(maxPage());
    }

    int pageSize_;
};

}  // namespace observable
}  // namespace TorqEngine
