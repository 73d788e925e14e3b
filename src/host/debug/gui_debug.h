#pragma once

#include "core/text.h"
#include "engine/components.h"

namespace TorqStage {

using namespace TorqEngine;

// The last lines of what went wrong, on the screen over the game.
class GUIDebug final : public engine::Component {
public:
    template <class... A>
    static void log(const A&... values) {
        std::string line;
        ((line += line.empty() ? toText(values) : ", " + toText(values)), ...);
        logString(line);
    }
    static void clear();
    static const std::vector<std::string>& lines();

private:
    static void logString(const std::string& text);
    static void createInstance();
    void onGui() override;

    BOOST_DESCRIBE_CLASS(GUIDebug, (engine::Component), (), (), ())
};

}  // namespace TorqStage
