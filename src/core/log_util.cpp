#include "core/log_util.h"

#include <cstdio>

namespace TorqEngine {

void ILogger::write(Level, const std::string& text) { std::fputs((text + "\n").c_str(), stdout); }
void ILogger::write(const Exception& error) { write(Level::Error, error.message()); }

void LogUtil::log(const Value& message) { Service<ILogger>::get().write(ILogger::Level::Info, message.toString()); }
void LogUtil::logWarning(const Value& message) {
    Service<ILogger>::get().write(ILogger::Level::Warning, message.toString());
}
void LogUtil::logError(const Value& message) {
    Service<ILogger>::get().write(ILogger::Level::Error, message.toString());
}
void LogUtil::logException(const Exception& error) { Service<ILogger>::get().write(error); }

void LogUtil::report(const Exception& error) {
    logError(error.trace());
    logException(error);
}

}  // namespace TorqEngine
