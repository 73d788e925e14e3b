/*
 * Sends each message to the logger installed for its kind, or to standard output while that logger
 * is empty. The four loggers are shared by the process and replaced together by `setLoggers`.
 */
#include "core/log_util.h"

#include <cstdio>

#include "core/process_wide.h"

namespace TorqEngine {
namespace {

struct Loggers {
    Procedure<Value> logger, warningLogger, errorLogger;
    Procedure<Exception> exceptionLogger;
};
ProcessWide<Loggers> loggers;

void write(const Procedure<Value>& logger, const Value& message) {
    if (logger) return logger(message);
    // Text and line break go out in one call, so that lines of several threads don't mix.
    std::fputs((message.toString() + "\n").c_str(), stdout);
}

}  // namespace

void LogUtil::log(const Value& message) { write(loggers->logger, message); }
void LogUtil::logWarning(const Value& message) { write(loggers->warningLogger, message); }
void LogUtil::logError(const Value& message) { write(loggers->errorLogger, message); }
void LogUtil::logException(const Exception& error) {
    // The empty logger makes `write` take its way to standard output.
    loggers->exceptionLogger ? loggers->exceptionLogger(error) : write({}, error.message());
}

void LogUtil::report(const Exception& error) {
    logError(error.trace());
    logException(error);
}

// An empty argument sends that kind back to standard output, since nothing of the former set is
// kept.
void LogUtil::setLoggers(Procedure<Value> logger, Procedure<Value> warningLogger, Procedure<Value> errorLogger,
                         Procedure<Exception> exceptionLogger) {
    *loggers = {std::move(logger), std::move(warningLogger), std::move(errorLogger), std::move(exceptionLogger)};
}

}  // namespace TorqEngine
