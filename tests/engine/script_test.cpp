#include "engine/script.h"
#include "engine/files.h"
#include "engine/input.h"
#include "tests/engine/running_engine.h"

using namespace engine;

TEST_F(RunningEngine, ScriptsNameObjectsByTheEndOfTheirPath) {
    const auto list = Scene::create("list");
    std::vector<Link<SceneObject>> buttons;
    for (int i = 0; i < 3; ++i) buttons.push_back(Scene::create("button", Scene::create("row", list)));
    const auto close = Scene::create("close", list);
    const std::pair<const char*, Link<SceneObject>> cases[] = {{"close", close},
                                                               {"list/close", close},
                                                               {"row[2]", buttons[2]->parent()},
                                                               {"button[1]", buttons[1]},
                                                               {"row[1]/button", buttons[1]},
                                                               {"row[3]", {}},
                                                               {"ose", {}},
                                                               {"row[1]/close", {}}};
    for (const auto& [name, object] : cases) EXPECT_EQ(Script::find(name), object) << name;
    EXPECT_THROW(Script::find("button"), Error);  // which one?
    close->setActive(false);
    EXPECT_FALSE(Script::find("close"));
}

TEST_F(RunningEngine, AScriptEndsTheRunAtTheLineThatFails) {
    const std::tuple<const char*, int, const char*> cases[] = {
        {"wait 0.1\n", 0, ""},
        {"# nobody there\n\nclick nobody\nquit\n", 1, ":3: click nobody: there is no visible object \"nobody\""},
        {"jump\n", 1, ":1: jump: there is no such verb"},
        {"wait soon\n", 1, "\"soon\" is no number"},
        {"expect-log nothing of the kind\n", 1, "no line of the log"},
    };
    for (const auto& [lines, code, fault] : cases) {
        const std::string file = testing::TempDir() + "script.txt", data = testing::TempDir() + "script-data";
        Files::writeQuickly(file, lines);
        Options options;
        options.headless = true;
        options.script = file;
        options.data = data;
        Engine::start(options);
        EXPECT_EQ(Engine::run(), code) << lines;
        EXPECT_NE(Files::read(data + "/log.txt").find(fault), std::string::npos) << lines;
    }
}
