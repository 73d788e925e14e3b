#pragma once

#include <string>
#include <vector>

#include "core/log_util.h"

namespace TorqEngine {

// Listens to the log for as long as it lives. Lines stand as they came, "!" before an exception's message.
struct LogCapture {
    LogCapture() { Service<ILogger>::install(std::make_shared<Listener>(lines)); }
    ~LogCapture() { Service<ILogger>::install(std::make_shared<ILogger>()); }
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    // What has been logged since the last call.
    std::vector<std::string> take() { return std::exchange(lines, {}); }

    std::vector<std::string> lines;

private:
    struct Listener final : ILogger {
        explicit Listener(std::vector<std::string>& lines) : lines(lines) {}
        void write(Level, const std::string& text) override { lines.push_back(text); }
        void write(const Exception& error) override { lines.push_back("!" + error.message()); }
        std::vector<std::string>& lines;
    };
};

}  // namespace TorqEngine
