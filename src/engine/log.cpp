#include "engine/log.h"

#include <fmt/format.h>

#include <cstdio>
#include <deque>
#include <mutex>

#include "core/log_util.h"
#include "engine/time.h"

namespace engine {
namespace {

constexpr std::size_t kept = 1000;
constexpr long largestFile = 4 << 20;  // the part before it stays beside it

struct State {
    std::mutex mutex;
    std::deque<Log::Line> lines;
    Log::Level filter = Log::Level::Info;
    Procedure<std::string> errorHook;
    std::string path;
    std::FILE* file = nullptr;
};

State& state() {
    static auto* made = new State;
    return *made;
}

void write(Log::Level level, std::string text, const Object* context) {
    constexpr const char* marks[] = {"", "Warning: ", "Error: ", "Exception: "};
    if (context) text += " (" + context->toString() + ")";
    State& log = state();
    std::unique_lock lock(log.mutex);
    if (level < log.filter) return;
    const std::string line = fmt::format("[{:8.2f}] {}{}\n", Time::now(), marks[static_cast<int>(level)], text);
    std::fputs(line.c_str(), stderr);
    if (log.file) {
        std::fputs(line.c_str(), log.file);
        std::fflush(log.file);
        if (std::ftell(log.file) > largestFile) {
            std::rename(log.path.c_str(), (log.path + ".before").c_str());
            log.file = std::freopen(log.path.c_str(), "w", log.file);
        }
    }
    log.lines.push_back({level, text});
    if (log.lines.size() > kept) log.lines.pop_front();
    const auto hook = level >= Log::Level::Error ? log.errorHook : nullptr;
    lock.unlock();
    if (hook) hook(text);
}

}  // namespace

void Log::info(std::string_view text, const Object* context) { write(Level::Info, std::string(text), context); }
void Log::warning(std::string_view text, const Object* context) { write(Level::Warning, std::string(text), context); }
void Log::error(std::string_view text, const Object* context) { write(Level::Error, std::string(text), context); }
void Log::exception(const Exception& error, const Object* context) { write(Level::Exception, error.trace(), context); }

Log::Level Log::filter() { return state().filter; }
void Log::setFilter(Level lowest) {
    const std::lock_guard lock(state().mutex);
    state().filter = lowest;
}

void Log::setErrorHook(Procedure<std::string> hook) {
    const std::lock_guard lock(state().mutex);
    state().errorHook = std::move(hook);
}

std::vector<Log::Line> Log::lines() {
    const std::lock_guard lock(state().mutex);
    return {state().lines.begin(), state().lines.end()};
}

std::vector<std::string> Log::last(Level lowest, std::size_t count) {
    const std::lock_guard lock(state().mutex);
    std::vector<std::string> found;
    for (auto line = state().lines.rbegin(); line != state().lines.rend() && found.size() < count; ++line)
        if (line->level >= lowest) found.push_back(line->text);
    return {found.rbegin(), found.rend()};
}

bool Log::contains(std::string_view text) {
    const std::lock_guard lock(state().mutex);
    for (const Line& line : state().lines)
        if (line.text.find(text) != std::string::npos) return true;
    return false;
}

void Log::open(const std::string& file) {
    const std::lock_guard lock(state().mutex);
    if (state().file) std::fclose(state().file);
    state().path = file;
    state().file = file.empty() ? nullptr : std::fopen(file.c_str(), "w");
    const auto at = [](Level level) {
        return [level](const Value& message) { write(level, message.toString(), nullptr); };
    };
    LogUtil::setLoggers(at(Level::Info), at(Level::Warning), at(Level::Error),
                        [](const TorqEngine::Exception& error) { exception(error); });
}

void Log::reset() {
    open({});
    LogUtil::setLoggers({}, {}, {}, {});
    const std::lock_guard lock(state().mutex);
    state().lines.clear();
    state().filter = Level::Info;
    state().errorHook = {};
}

}  // namespace engine
