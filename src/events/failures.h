#pragma once

#include <memory>
#include <vector>

#include "core/errors.h"

namespace TorqEngine {
inline namespace concurrent {

// Several listeners of one change failed.
class EventFireException : public Error {
public:
    explicit EventFireException(std::vector<Exception> exceptions) : exceptions(std::move(exceptions)) {}
    std::string message() const override;

    std::vector<Exception> exceptions;
};

// The errors of steps that must all run. They are kept until the last step has run, and thrown then.
class Failures {
public:
    template <class Step>
    void attempt(Step&& step) {
        try {
            step();
        } catch (...) {
            collect();
        }
    }
    // In a catch block: keeps the error that is being handled.
    void collect();
    explicit operator bool() const { return errors_ != nullptr; }
    // Nothing without errors. One error is thrown unchanged; several are reported and thrown as one
    // `EventFireException`.
    void rethrow();
    // The first error unchanged; the others are reported.
    void rethrowFirst();

private:
    struct Discard {
        void operator()(std::vector<Exception>* errors) const noexcept;
    };
    std::unique_ptr<std::vector<Exception>, Discard> errors_;
};

}  // namespace concurrent
}  // namespace TorqEngine
