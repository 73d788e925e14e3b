// A second program over the same libraries: opens the scenes of tests/playground/content.

#include <cstdio>

#include "engine/engine.h"
#include "engine/register.h"
#include "game/check.h"
#include "tests/playground/playground.h"

int main(int count, char** values) {
    try {
        auto options = engine::Options::parse({values + 1, values + count});
        if (options.help) {
            std::fputs(engine::Options::usage, stdout);
            return 0;
        }
        if (options.scene.empty() && !options.check) options.scene = "playground";
        playground::registerClasses();
        engine::Engine::start(options);
        if (options.check) return Kelmar::checkContent();
        return engine::Engine::run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "playground: %s\n", error.what());
        return 1;
    }
}
