#pragma once

#include "core/service.h"
#include "core/value.h"

namespace TorqEngine {

// Where lines go: to standard output, until the engine installs its log. Several threads may write at once.
class ILogger : public Object {
public:
    enum class Level { Info, Warning, Error };
    virtual void write(Level level, const std::string& text);
    virtual void write(const Exception& error);
};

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
};

}  // namespace TorqEngine
