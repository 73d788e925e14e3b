#pragma once

#include "futures/future.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// What a popup asks the player, one question at a time. Each is answered in the end: whoever asks the next one, or
// closes the popup, answers for the player. A popup hides before it answers, so that the answer may open it again.
template <class A>
class Question {
public:
    // The question that is still open gets `refusal` first. `show` opens the popup, unless that led to another
    // question.
    template <class Show>
    Ref<Future<A>> ask(const Validation<A>& refusal, Show show) {
        const Promise<A> asked;
        if (const auto last = std::exchange(open_, asked)) last->completeWith(refusal);
        if (!asked.isCompleted()) show();
        return asked.future();
    }
    // Nothing when there is no question.
    void answer(const Validation<A>& outcome) {
        if (const auto asked = std::exchange(open_, {})) asked->completeWith(outcome);
    }
    bool isOpen() const { return open_.has_value(); }
    Ref<Future<A>> future() const { return open_ ? open_->future() : Ref<Future<A>>(); }

private:
    std::optional<Promise<A>> open_;
};

}  // namespace Kelmar::inline Hoardkeep
