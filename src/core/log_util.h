#pragma once

#include "core/callback.h"
#include "core/value.h"

namespace TorqEngine {

// The log of the folders that don't know the engine. Everybody else uses `engine::Log`.
class LogUtil {
public:
    static void log(const Value& message);
    static void logWarning(const Value& message);
    static void logError(const Value& message);
    static void logException(const Exception& error);
    static void logLine(const Value& message) { log(message); }
    // Reports a failure that was caught and goes no further: its trace as an error, then the exception itself.
    static void report(const Exception& error);

    // Where lines go; several threads may write at once. Without a logger they go to standard output, as all do until
    // the engine installs its log.
    static void setLoggers(Procedure<Value> logger, Procedure<Value> warningLogger, Procedure<Value> errorLogger,
                           Procedure<Exception> exceptionLogger);
};

}  // namespace TorqEngine
