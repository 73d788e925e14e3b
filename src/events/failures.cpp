/*
 * Gathers the errors of a run of steps and throws them at its end. The list is made with the first
 * error, so a null pointer means that nothing has failed. Both ways of rethrowing take the list
 * out first, which leaves the object empty for the next run.
 */
#include "events/failures.h"

#include <utility>

#include "core/log_util.h"

namespace TorqEngine {
inline namespace concurrent {

std::string EventFireException::message() const {
    std::string lines;
    for (const Exception& exception : exceptions) lines += (lines.empty() ? "" : "\n") + exception.trace();
    return "[EventFireException: exceptions:\n" + lines + "]";
}

void Failures::Discard::operator()(std::vector<Exception>* errors) const noexcept { delete errors; }

void Failures::collect() {
    if (!errors_) errors_.reset(new std::vector<Exception>);
    errors_->push_back(Exception::current());
}

void Failures::rethrow() {
    if (!errors_) return;
    const auto errors = std::exchange(errors_, nullptr);
    if (errors->size() == 1) errors->front().rethrow();
    for (const Exception& error : *errors) LogUtil::report(error);
    throw EventFireException(std::move(*errors));
}

void Failures::rethrowFirst() {
    if (!errors_) return;
    const auto errors = std::exchange(errors_, nullptr);
    // Starts at 1 because the first is thrown: of three errors, the second and third are logged.
    for (std::size_t i = 1; i < errors->size(); ++i) LogUtil::report((*errors)[i]);
    errors->front().rethrow();
}

}  // namespace concurrent
}  // namespace TorqEngine
