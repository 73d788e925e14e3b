#pragma once

#include "observable/seq/seq.h"

namespace TorqEngine {
inline namespace observable {

template <class Origin, class Shown>
class CastedEvent;

// An event whose values are seen as a more general type. It has no listeners of its own: they are the origin's, and
// `clear` ends all of those.
template <class K, class... A, class... B>
class CastedEvent<Event<K, A...>, Event<K, B...>> final : public Event<K, B...> {
public:
    explicit CastedEvent(Event<K, A...>& origin) : origin_(origin) {}

    Ref<Registration> register_(Procedure<K, B...> callback) override {
        return origin_.register_(casted(std::move(callback)));
    }
    Ref<Registration> registerOnce(Procedure<K, B...> callback) override {
        return origin_.registerOnce(casted(std::move(callback)));
    }
    Ref<Registration> registerWithin(Procedure<K, B...> callback) override {
        return origin_.registerWithin(casted(std::move(callback)));
    }
    void clear() override { origin_.clear(); }

private:
    static Procedure<K, A...> casted(Procedure<K, B...> callback) {
        return [callback = std::move(callback)](const K& key, const A&... values) { callback(key, B(values)...); };
    }

    Event<K, A...>& origin_;
};

// A sequence of A seen as a sequence of the more general B. It listens to nothing: who listens to it listens to the
// source.
template <class A, class B>
class CastedSeq final : public Seq<B> {
public:
    explicit CastedSeq(Ref<Seq<A>> source)
        : source_(std::move(source)),
          added_(source_->onAdded()),
          removed_(source_->onRemoved()),
          updated_(source_->onUpdated()) {}

    int count() const override { return source_->count(); }
    B at(int idx) const override { return source_->at(idx); }
    Itor<B> itor() const override { return std::make_unique<Walk>(source_->itor()); }
    Event<int, B>& onAdded() const override { return added_; }
    Event<int, B>& onRemoved() const override { return removed_; }
    Event<int, B, B>& onUpdated() const override { return updated_; }

private:
    class Walk final : public IEnumeratorCV<B> {
    public:
        explicit Walk(Itor<A> origin) : origin_(std::move(origin)) {}
        bool moveNext() override { return origin_->moveNext(); }
        B current() const override { return origin_->current(); }

    private:
        Itor<A> origin_;
    };

    Ref<Seq<A>> source_;
    mutable CastedEvent<Event<int, A>, Event<int, B>> added_;
    mutable CastedEvent<Event<int, A>, Event<int, B>> removed_;
    mutable CastedEvent<Event<int, A, A>, Event<int, B, B>> updated_;
};

}  // namespace observable
}  // namespace TorqEngine
