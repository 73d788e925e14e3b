#pragma once

#include <string>
#include <vector>

#include "core/log_util.h"

namespace TorqEngine {

// Listens to the log for as long as it lives. Lines stand as they came, "!" before an exception's message.
struct LogCapture {
    LogCapture() {
        const auto keep = [this](const Value& line) { lines.push_back(line.toString()); };
        LogUtil::setLoggers(keep, keep, keep,
                            [this](const Exception& error) { lines.push_back("!" + error.message()); });
    }
    ~LogCapture() { LogUtil::setLoggers({}, {}, {}, {}); }
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    // What has been logged since the last call.
    std::vector<std::string> take() { return std::exchange(lines, {}); }

    std::vector<std::string> lines;
};

}  // namespace TorqEngine
