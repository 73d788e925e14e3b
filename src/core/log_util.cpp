#include "core/log_util.h"

#include <cstdio>

namespace TorqEngine {
namespace {

void print(const std::string& line) { std::fputs((line + "\n").c_str(), stdout); }

struct Hooks {
    LogUtil::Logger logger = [](const Value& message) { print(message.toString()); };
    LogUtil::Logger warningLogger = logger;
    LogUtil::Logger errorLogger = logger;
    LogUtil::ExceptionLogger exceptionLogger = [](const Exception& error) { print(error.message()); };
};

Hooks& hooks() {
    static auto* installed = new Hooks;
    return *installed;
}

}  // namespace

void LogUtil::log(const Value& message) { hooks().logger(message); }
void LogUtil::logWarning(const Value& message) { hooks().warningLogger(message); }
void LogUtil::logError(const Value& message) { hooks().errorLogger(message); }
void LogUtil::logException(const Exception& error) { hooks().exceptionLogger(error); }

void LogUtil::report(const Exception& error) {
    logError(error.trace());
    logException(error);
}

void LogUtil::setLoggers(Logger logger, Logger warningLogger, Logger errorLogger, ExceptionLogger exceptionLogger) {
    hooks() = {std::move(logger), std::move(warningLogger), std::move(errorLogger), std::move(exceptionLogger)};
}

void LogUtil::reset() { hooks() = {}; }

}  // namespace TorqEngine
