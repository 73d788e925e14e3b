#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/callback.h"
#include "core/errors.h"

namespace engine {

using namespace TorqEngine;

// What happened, for whoever looks for a fault: to standard error and to `log.txt` in the player's folder. May be used
// from any thread.
class Log {
public:
    enum class Level { Info, Warning, Error, Exception };
    struct Line {
        Level level;
        std::string text;
    };

    static void info(std::string_view text, const Object* context = nullptr);
    static void warning(std::string_view text, const Object* context = nullptr);
    static void error(std::string_view text, const Object* context = nullptr);
    static void exception(const Exception& error, const Object* context = nullptr);

    // The lowest level that is written and kept.
    static Level filter();
    static void setFilter(Level lowest);
    // Hears of each error that is written, on the thread where it happens.
    static void setErrorHook(Procedure<std::string> hook);

    // The last 1,000 lines, oldest first.
    static std::vector<Line> lines();
    static bool contains(std::string_view text);
    // The last ones of a level or above it, oldest first.
    static std::vector<std::string> last(Level lowest, std::size_t count);

private:
    friend class Engine;
    static void open(const std::string& file);
    static void reset();
};

// Runs a piece of game code. What it throws is logged with the object it came from, and the caller goes on.
template <class Call>
bool guarded(const Object* context, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        Log::exception(Exception::current(), context);
        return false;
    }
}

}  // namespace engine
