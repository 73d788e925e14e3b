#pragma once

#include <coroutine>
#include <memory>

#include "core/errors.h"
#include "engine/operation.h"

namespace engine {

class Routine;

// What a routine waits for: `co_yield Wait::seconds(2);`
class Wait {
public:
    static Wait frame() { return {}; }
    static Wait seconds(float seconds);  // of scaled time
    static Wait on(Ref<Operation> operation);
    // Starts it and steps it, unless it is running already. Its error comes out of the co_yield.
    static Wait on(Routine routine);

private:
    friend class Routine;
    friend class Routines;
    bool over();

    double until_ = 0;
    Ref<Operation> operation_;
    std::shared_ptr<struct RoutineState> routine_;
};

// A function that runs over many frames: a coroutine that yields waits. Its parameters must be values, and it must not
// be a lambda with captures: those die before the second step.
class Routine {
public:
    struct promise_type;

    Routine() = default;

    // Takes the next step, whatever it waits for. False once it has ended. Throws what the step threw.
    bool advance();
    bool done() const;
    // What it waits for now.
    const Wait& wait() const;
    // Ends it where it stands.
    void stop();

    explicit operator bool() const { return state_ != nullptr; }

private:
    friend class Wait;
    friend class Routines;
    explicit Routine(std::shared_ptr<struct RoutineState> state) : state_(std::move(state)) {}

    std::shared_ptr<struct RoutineState> state_;
};

// The coroutine behind a routine. It is destroyed when it has ended, or with its last holder.
struct RoutineState {
    ~RoutineState();

    std::coroutine_handle<Routine::promise_type> handle;
    Wait wait;
    Exception error;
    bool started = false;
    bool stepping = false;
    bool ended = false;
    bool driven = false;  // somebody steps it
};

struct Routine::promise_type {
    RoutineState* state = nullptr;

    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { state->error = Exception::current(); }

    // Hands the error of an awaited routine to the one that waited.
    struct Resume {
        RoutineState* state;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const;
    };
    Resume yield_value(Wait wait) {
        state->wait = std::move(wait);
        return {state};
    }
};

// The routines that components run.
class Routines {
public:
    static Routine run(class Component& component, Routine routine);

private:
    friend class Engine;
    friend class Scene;
    friend class SceneObject;
    friend class Component;
    static void step();
    static void stop(const Component& component);
};

}  // namespace engine
