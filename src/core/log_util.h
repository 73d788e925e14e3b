#pragma once

#include "core/callback.h"
#include "core/value.h"

namespace TorqEngine {

// Where everything that happens is told. Until the engine installs its log, lines go to standard output. The hooks may
// be called from several threads at once.
class LogUtil {
public:
    using Logger = Procedure<Value>;
    using ExceptionLogger = Procedure<Exception>;

    static void log(const Value& message);
    static void logWarning(const Value& message);
    static void logError(const Value& message);
    static void logException(const Exception& error);
    static void logLine(const Value& message) { log(message); }
    // Reports a failure that was caught and goes no further: its trace as an error, then the exception itself.
    static void report(const Exception& error);

    static void setLoggers(Logger logger, Logger warningLogger, Logger errorLogger, ExceptionLogger exceptionLogger);
    // Back to standard output.
    static void reset();
};

}  // namespace TorqEngine
