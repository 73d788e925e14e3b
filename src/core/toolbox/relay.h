#pragma once

#include <algorithm>
#include <vector>

#include "core/callback.h"

namespace TorqEngine {
inline namespace delegates {

// One listener of a relay, to be switched on and off.
class IRelayBinding : public Object {
public:
    virtual bool enabled() const = 0;
    virtual bool allowDuplicates() const = 0;
    virtual void setAllowDuplicates(bool allow) = 0;
    virtual int listenerCount() const = 0;  // of the whole relay
    virtual bool enable(bool enable) = 0;   // whether that changed anything
};

// Who listens to a relay. Whoever has this may listen, but not call the others. What `add…` and `remove…` return is
// whether they changed anything: equal callbacks are one listener, unless duplicates are allowed.
template <class... A>
class IRelayLink : public Object {
public:
    using Listener = Procedure<A...>;

    virtual int listenerCount() const = 0;
    virtual int oneTimeListenersCount() const = 0;
    virtual bool contains(const Listener& listener) const = 0;  // one-time listeners don't count
    virtual bool addListener(Listener listener, bool allowDuplicates = false) = 0;
    virtual Ref<IRelayBinding> bindListener(Listener listener, bool allowDuplicates = false) = 0;  // or none
    virtual bool addOnce(Listener listener, bool allowDuplicates = false) = 0;
    virtual bool removeListener(const Listener& listener) = 0;
    virtual bool removeOnce(const Listener& listener) = 0;
    virtual void removeAll(bool removePersistentListeners = true, bool removeOneTimeListeners = true) = 0;
};

template <class... A>
class RelayBinding final : public IRelayBinding {
public:
    RelayBinding(Ref<IRelayLink<A...>> relay, Procedure<A...> listener, bool allowDuplicates, bool isListening)
        : relay_(std::move(relay)),
          listener_(std::move(listener)),
          enabled_(isListening),
          allowDuplicates_(allowDuplicates) {}

    bool enabled() const override { return enabled_; }
    bool allowDuplicates() const override { return allowDuplicates_; }
    void setAllowDuplicates(bool allow) override { allowDuplicates_ = allow; }
    int listenerCount() const override { return relay_->listenerCount(); }
    bool enable(bool enable) override {
        if (enable == enabled_) return false;
        const bool done = enable ? relay_->addListener(listener_, allowDuplicates_) : relay_->removeListener(listener_);
        if (done) enabled_ = enable;
        return done;
    }

private:
    Ref<IRelayLink<A...>> relay_;
    Procedure<A...> listener_;
    bool enabled_, allowDuplicates_;
};

// What every relay is besides its calls: the keeper of its listeners, until they are removed.
template <class... A>
class RelayBase : public IRelayLink<A...> {
public:
    using typename IRelayLink<A...>::Listener;

    int listenerCount() const override { return static_cast<int>(listeners.size()); }
    int oneTimeListenersCount() const override { return static_cast<int>(once.size()); }
    bool contains(const Listener& listener) const override { return find(listeners, listener) < listeners.size(); }
    bool addListener(Listener listener, bool allowDuplicates = false) override {
        return add(listeners, std::move(listener), allowDuplicates);
    }
    Ref<IRelayBinding> bindListener(Listener listener, bool allowDuplicates = false) override {
        if (!addListener(listener, allowDuplicates)) return {};
        return make<RelayBinding<A...>>(refTo(this), std::move(listener), allowDuplicates, true);
    }
    bool addOnce(Listener listener, bool allowDuplicates = false) override {
        return add(once, std::move(listener), allowDuplicates);
    }
    bool removeListener(const Listener& listener) override { return remove(listeners, listener); }
    bool removeOnce(const Listener& listener) override { return remove(once, listener); }
    void removeAll(bool removePersistentListeners = true, bool removeOneTimeListeners = true) override {
        // What they held may use the relay when it ends.
        const Listeners gone = removePersistentListeners ? std::exchange(listeners, {}) : Listeners();
        const Listeners goneOnce = removeOneTimeListeners ? std::exchange(once, {}) : Listeners();
    }

protected:
    using Listeners = std::vector<Listener>;

    static void removeAt(Listeners& list, std::size_t index) {
        const Listener gone = std::move(list[index]);  // what it held may use the relay when it ends
        list.erase(list.begin() + static_cast<std::ptrdiff_t>(index));
    }

    Listeners listeners, once;

private:
    static std::size_t find(const Listeners& list, const Listener& listener) {
        return static_cast<std::size_t>(std::find(list.begin(), list.end(), listener) - list.begin());
    }
    static bool add(Listeners& list, Listener listener, bool allowDuplicates) {
        if (!allowDuplicates && find(list, listener) < list.size()) return false;
        list.push_back(std::move(listener));
        return true;
    }
    static bool remove(Listeners& list, const Listener& listener) {
        const std::size_t index = find(list, listener);
        if (index == list.size()) return false;
        removeAt(list, index);
        return true;
    }
};

// What a relay hands out. Everything goes to the relay's own listeners, and no cast leads from here to `dispatch`.
template <class... A>
class RelayLink final : public IRelayLink<A...> {
public:
    using typename IRelayLink<A...>::Listener;

    explicit RelayLink(RelayBase<A...>& relay) : relay_(relay) {}

    int listenerCount() const override { return relay_.listenerCount(); }
    int oneTimeListenersCount() const override { return relay_.oneTimeListenersCount(); }
    bool contains(const Listener& listener) const override { return relay_.contains(listener); }
    bool addListener(Listener listener, bool allowDuplicates = false) override {
        return relay_.addListener(std::move(listener), allowDuplicates);
    }
    Ref<IRelayBinding> bindListener(Listener listener, bool allowDuplicates = false) override {
        return relay_.bindListener(std::move(listener), allowDuplicates);
    }
    bool addOnce(Listener listener, bool allowDuplicates = false) override {
        return relay_.addOnce(std::move(listener), allowDuplicates);
    }
    bool removeListener(const Listener& listener) override { return relay_.removeListener(listener); }
    bool removeOnce(const Listener& listener) override { return relay_.removeOnce(listener); }
    void removeAll(bool removePersistentListeners = true, bool removeOneTimeListeners = true) override {
        relay_.removeAll(removePersistentListeners, removeOneTimeListeners);
    }

private:
    RelayBase<A...>& relay_;
};

// Calls its listeners from the last one that was added to the first, then those that wanted one call only. It walks the
// living list: one that removes another below itself is called twice.
template <class... A>
class Relay final : public RelayBase<A...> {
    using Base = RelayBase<A...>;
    using Base::listeners, Base::once;

public:
    // Always the same one. It is a part of the relay: whoever holds it keeps the relay.
    Ref<IRelayLink<A...>> link() { return {refTo(this), &link_}; }
    void dispatch(const A&... values) {
        const auto pin = refTo(this);  // a listener may drop the relay
        for (std::size_t i = listeners.size(); i-- > 0;) {
            if (i >= listeners.size())
                throw IndexError(
                    "Fewer listeners than expected. See guidelines in Relay on using RemoveListener and RemoveAll "
                    "within Relay listeners.");
            listeners[i] ? listeners[i](values...) : Base::removeAt(listeners, i);
        }
        for (std::size_t i = once.size(); i-- > 0;) {
            if (i >= once.size() || !once[i]) continue;
            const auto listener = once[i];
            listener(values...);
            if (i < once.size() && once[i] == listener) Base::removeAt(once, i);
        }
    }

private:
    RelayLink<A...> link_{*this};
};

}  // namespace delegates
}  // namespace TorqEngine
