#pragma once

#include "core/format_text.h"
#include "engine/log.h"

namespace TorqStage {

using namespace TorqEngine;

// Notes to the log for whoever builds a scene, with the object that they are about.
class EditorDebug {
public:
    static void log(const Value& msg, const Object* context = nullptr) { engine::Log::info(toText(msg), context); }
    static void logWarning(const Value& msg, const Object* context = nullptr) {
        engine::Log::warning(toText(msg), context);
    }
    template <class... A>
    static void logFormat(std::string_view format, const A&... args) {
        engine::Log::info(formatText(format, args...));
    }
    template <class... A>
    static void logWarningFormat(std::string_view format, const A&... args) {
        engine::Log::warning(formatText(format, args...));
    }
    template <class... A>
    static void logWarningFormat(const Object* context, std::string_view format, const A&... args) {
        engine::Log::warning(formatText(format, args...), context);
    }
};

}  // namespace TorqStage
