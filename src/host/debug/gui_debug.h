#pragma once

#include "core/text.h"
#include "engine/components.h"

namespace TorqStage {

using namespace TorqEngine;

// The last lines of what went wrong, on the screen over the game.
class GUIDebug final : public engine::Component {
public:
    template <class... A>
    static void Log(const A&... values) {
        std::string line;
        ((line += line.empty() ? toText(values) : ", " + toText(values)), ...);
        LogString(line);
    }
    static void Clear();
    static const std::vector<std::string>& lines();

private:
    static void LogString(const std::string& text);
    static void CreateInstance();
    void onGui() override;

    BOOST_DESCRIBE_CLASS(GUIDebug, (engine::Component), (), (), ())
};

}  // namespace TorqStage
