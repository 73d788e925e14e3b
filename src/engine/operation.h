#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/object.h"

namespace engine {

using namespace TorqEngine;

// Work that ends later: a load, a request, a scene. It is never done inside the call that starts it. Callbacks come
// once each, in the arrivals of a frame, also those that are given after the end.
class Operation : public Object {
public:
    bool done() const { return done_; }
    float progress() const { return done_ ? 1 : progress_; }
    const Exception& error() const { return error_; }
    void whenDone(std::function<void()> callback);

    void setProgress(float progress) { progress_ = progress; }
    // For whoever does the work, to be called among the arrivals only.
    void finish(Exception error = {});
    // Does the work among the next arrivals. When it throws, the operation ends with the error.
    void arrive(std::function<void()> work);

private:
    bool done_ = false;
    float progress_ = 0;
    Exception error_;
    std::vector<std::function<void()>> callbacks_;
};

// An operation that brings something. The result is none when there was nothing of that name and kind.
template <class T>
class Load : public Operation {
public:
    const Ref<T>& result() const { return result_; }
    void finishWith(Ref<T> result) {
        result_ = std::move(result);
        finish();
    }

private:
    Ref<T> result_;
};

// What waits for the next frame's arrivals, in order. `work` may take long: in a window a frame stops taking on more
// of it after about 12 ms.
class Arrivals {
public:
    static void add(std::function<void()> work);
    static bool waiting();

private:
    friend class Engine;
    static void run(bool all);
};

}  // namespace engine
