#include "game/program.h"

#include <cstdio>

#include "engine/engine.h"
#include "engine/window.h"
#include "game/boot/boot_report.h"
#include "game/check.h"
#include "game/features.h"

namespace Kelmar::inline Hoardkeep {

int runProgram(const std::string& name, const std::vector<std::string>& arguments, const std::string& scene) {
    bool inWindow = false;
    try {
        auto options = engine::Options::parse(arguments);
        inWindow = !options.headless && !options.help;
        if (options.help) {
            std::fputs(engine::Options::usage, stdout);
            return 0;
        }
        if (options.scene.empty() && !options.check) options.scene = scene;
        Features::instance();
        engine::Engine::start(options);
        if (options.check) return checkContent();
        addScriptVerbs();
        // A headless run without anything else to do tries the way to the end of the boot.
        const bool idle = options.headless && options.script.empty() && options.frames < 0;
        return idle && options.scene == "main" ? reportBoot() : engine::Engine::run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", name.c_str(), error.what());
        if (inWindow) engine::Window::tell(error.what());  // whoever has tapped an icon sees no terminal
        return 1;
    }
}

}  // namespace Kelmar::inline Hoardkeep
