/*
 * Small helpers around callbacks and events. One wraps a callback so that a handler gets what it
 * throws, one calls a stored callback and empties its variable, and two subscribe to an event and
 * put the handle straight into a group or map, which then decides how long the subscription lasts.
 */
#pragma once

#include <utility>

#include "core/extensions/action_extension.h"
#include "events/smart_event.h"

namespace TorqEngine {
inline namespace concurrent {

class ProcedureExtension : public ActionExtension {
public:
    // Hands what `act` throws to `handler`.
    template <class... A>
    static Procedure<A...> tryCatch(Procedure<A...> act, Procedure<Exception> handler) {
        return [act = std::move(act), handler = std::move(handler)](const A&... values) {
            try {
                act(values...);
            } catch (...) {
                // What `handler` itself throws goes on to the caller.
                handler(Exception::current());
            }
        };
    }
};

class ProcedureUtil {
public:
    // Empties the variable first, so that the callback may store a new one in it.
    template <class... A, class... B>
    static void dispatchAndClear(Procedure<A...>& action, B&&... parameters) {
        // The local keeps the callback alive while it runs, and the variable stays empty even when
        // the call throws.
        const auto call = std::exchange(action, {});
        ProcedureExtension::dispatch(call, std::forward<B>(parameters)...);
    }
};

class SmartEventExtension {
public:
    template <class... A>
    static void registerIntoGroup(Event<A...>& e, RegistrationGroup& rg,
                                  std::type_identity_t<Procedure<A...>> callback) {
        rg.addRegistration(e.register_(std::move(callback)));
    }
    template <class T, class... A>
    static void registerIntoMap(Event<A...>& e, RegistrationMap<T>& rm, const std::type_identity_t<T>& key,
                                std::type_identity_t<Procedure<A...>> callback) {
        // The subscription is made before the key is checked. If the key is taken, the throw lets
        // go of the new handle and the old subscription stays.
        rm.addRegistration(key, e.register_(std::move(callback)));
    }
};

}  // namespace concurrent
}  // namespace TorqEngine
