// The game. `hoardkeep --help` lists what a run can be told.

#include <cstdio>

#include "engine/engine.h"
#include "game/boot/boot_report.h"
#include "game/check.h"
#include "game/register.h"

int main(int count, char** values) {
    try {
        auto options = engine::Options::parse({values + 1, values + count});
        if (options.help) {
            std::fputs(engine::Options::usage, stdout);
            return 0;
        }
        if (options.scene.empty() && !options.check) options.scene = "main";
        Kelmar::registerGameClasses();
        engine::Engine::start(options);
        if (options.check) return Kelmar::checkContent();
        Kelmar::addScriptVerbs();
        // A headless run without anything else to do tries the way to the end of the boot.
        const bool tryBoot =
            options.headless && options.script.empty() && options.frames < 0 && options.scene == "main";
        return tryBoot ? Kelmar::reportBoot() : engine::Engine::run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "hoardkeep: %s\n", error.what());
        return 1;
    }
}
