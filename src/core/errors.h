#pragma once

#include <exception>
#include <string>
#include <type_traits>
#include <utility>

namespace TorqEngine {

// The root of everything that this code throws. `message()` is what a log line shows; the player only ever sees
// the messages of `LocalizedException`s.
class Error : public std::exception {
public:
    Error() = default;
    explicit Error(std::string message) : message_(std::move(message)) {}

    virtual std::string message() const { return message_; }
    const char* what() const noexcept override;

private:
    std::string message_;
    mutable std::string shown_;
};

// A call with an argument that it cannot work with.
struct ArgumentError : Error {
    using Error::Error;
};
// A call that the object's present state does not allow.
struct InvalidOperationError : Error {
    using Error::Error;
};
// Something absent was used as if it were there.
struct NullReferenceError : Error {
    NullReferenceError() : Error("Object reference not set to an instance of an object") {}
    using Error::Error;
};
struct IndexError : Error {
    IndexError() : Error("Index was out of range") {}
    using Error::Error;
};
struct KeyNotFoundError : Error {
    using Error::Error;
};
// A value of one kind was read as another.
struct TypeCastError : Error {
    using Error::Error;
};
// A text that does not have the form that was asked for.
struct FormatError : Error {
    using Error::Error;
};
struct NotImplementedError : Error {
    using Error::Error;
};
// An operation that this kind of object does not offer.
struct NotSupportedError : Error {
    using Error::Error;
};

// A thrown object on its way between callbacks: copies share the very same object, and `rethrow()` throws that one.
class Exception {
public:
    Exception() = default;
    Exception(std::exception_ptr error);
    template <class E>
        requires(std::is_base_of_v<std::exception, std::decay_t<E>>)
    Exception(E&& error) : Exception(std::make_exception_ptr(std::decay_t<E>(std::forward<E>(error)))) {}

    // The exception that is being handled, for use in a catch block.
    static Exception current() { return Exception(std::current_exception()); }

    explicit operator bool() const { return static_cast<bool>(error_); }
    std::string message() const;
    // The error's type and message, in place of a stack trace.
    std::string trace() const;
    std::string toString() const { return trace(); }
    template <class E>
    const E* as() const {
        return dynamic_cast<const E*>(object_);
    }
    [[noreturn]] void rethrow() const;

    friend bool operator==(const Exception& a, const Exception& b) { return a.error_ == b.error_; }

private:
    std::exception_ptr error_;
    const std::exception* object_ = nullptr;  // inside error_; none for a thrown object of a foreign kind
};

}  // namespace TorqEngine
