#include "core/errors.h"

#include "core/localized_exception.h"
#include "core/type_name.h"

namespace TorqEngine {

const char* Error::what() const noexcept {
    try {
        shown_ = message();
        return shown_.c_str();
    } catch (...) {
        return "an error without a message";
    }
}

Exception::Exception(std::exception_ptr error) : error_(std::move(error)) {
    if (!error_) return;
    try {
        std::rethrow_exception(error_);
    } catch (const std::exception& object) {
        object_ = &object;  // rethrowing copies nothing: this is the object that error_ owns
    } catch (...) {
    }
}

std::string Exception::message() const {
    if (auto error = as<Error>()) return error->message();
    if (object_) return object_->what();
    return error_ ? "an error of an unknown kind" : "";
}

std::string Exception::trace() const {
    if (!object_) return message();
    // Whoever reads the log may not know the player's language.
    const auto* told = as<Kelmar::LocalizedException>();
    return typeName(typeid(*object_)) + ": " + (told ? told->localizationKey.key : message());
}

void Exception::rethrow() const {
    if (!error_) throw NullReferenceError();
    std::rethrow_exception(error_);
}

}  // namespace TorqEngine
