#pragma once

#include <utility>

#include "core/callback.h"

namespace TorqEngine {

class ActionExtension {
public:
    // Calls a callback that may be empty.
    template <class... A, class... B>
    static void dispatch(const Procedure<A...>& action, B&&... parameters) {
        if (action) action(std::forward<B>(parameters)...);
    }
    // Runs at most once, also when the first run throws.
    template <class... A>
    static Procedure<A...> onceOnly(Procedure<A...> act) {
        return [act = std::move(act), called = false](const A&... values) mutable {
            if (!std::exchange(called, true)) act(values...);
        };
    }
};

}  // namespace TorqEngine
