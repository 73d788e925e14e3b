/*
 * Runs the engine with small scripts and checks how they name objects, how they end a run and when
 * a click goes through. Played writes the lines to a file, starts the engine with it, and leaves
 * the case to build a scene before the first frame. The outcome is read from the number that
 * Engine::run returns and from the log in the data folder.
 */
#include "engine/script.h"
#include "engine/files.h"
#include "engine/widgets.h"
#include "tests/engine/running_engine.h"

using namespace engine;

TEST_F(RunningEngine, ScriptsNameObjectsByTheEndOfTheirPath) {
    const auto list = Scene::create("list");
    std::vector<Link<SceneObject>> buttons;
    for (int i = 0; i < 3; ++i) buttons.push_back(Scene::create("button", Scene::create("row", list)));
    const auto close = Scene::create("close", list);
    // A number in brackets counts the matches from 0, so button[1] is the one in the second row
    // and row[3] is past the end. Names must match whole, which rules out ose, and close lies in
    // list and not in a row.
    const std::pair<const char*, Link<SceneObject>> cases[] = {{"close", close},
                                                               {"list/close", close},
                                                               {"row[2]", buttons[2]->parent()},
                                                               {"button[1]", buttons[1]},
                                                               {"row[1]/button", buttons[1]},
                                                               {"row[3]", {}},
                                                               {"ose", {}},
                                                               {"row[1]/close", {}}};
    for (const auto& [name, object] : cases) EXPECT_EQ(Script::find(name), object) << name;
    // Several matches without a number are an error, while no match gives an empty link.
    EXPECT_THROW(Script::find("button"), Error);  // which one?
    close->setActive(false);
    EXPECT_FALSE(Script::find("close"));
}

class Played : public RunningEngine {
protected:
    // Starts anew with a script of these lines, which begins with the next frame.
    void open(const std::string& lines) {
        // The script lies beside the data folder, not in it, and can be removed after the start
        // because it has been read by then.
        const std::string file = ownFolder() + ".txt";
        Files::writeQuickly(file, lines);
        Engine::start({.headless = true, .data = ownFolder(), .script = file});
        Files::remove(file);
    }
    std::string log() { return Files::read(ownFolder() + "/log.txt"); }
};

TEST_F(Played, AScriptEndsTheRunAtTheLineThatFails) {
    const std::tuple<const char*, int, const char*> cases[] = {
        {"wait 0.1\n", 0, ""},
        {"# nobody there\n\nclick nobody\nquit\n", 1, ":3: click nobody: there is no visible object \"nobody\""},
        {"jump\n", 1, ":1: jump: there is no such verb"},
        {"wait soon\n", 1, "\"soon\" is no number"},
        {"expect-log nothing of the kind\n", 1, "no line of the log"},
    };
    for (const auto& [lines, code, fault] : cases) {
        open(lines);
        EXPECT_EQ(Engine::run(), code) << lines;
        EXPECT_THAT(log(), testing::HasSubstr(fault)) << lines;
    }
}

TEST_F(Played, AClickWaitsUntilAFingerReachesTheButton) {
    const std::tuple<const char*, bool, const char*> cases[] = {
        {"button", false, ""},
        {"button/label", false, ""},
        {"canvas", false, ""},
        {"button", true, "canvas/cover lies over it"},
        {"away", false, "it is out of reach"},
    };
    for (const auto& [name, covered, fault] : cases) {
        open(std::string("click ") + name);
        const auto canvas = Scene::create("canvas");
        canvas->add<Canvas>();
        canvas->add<EventSystem>();
        const auto widget = [&](const char* made, const Link<SceneObject>& parent) {
            const auto object = Scene::create(made, parent);
            object->getOrAdd<Rect>()->setSize({100, 100});
            return object;
        };
        // The three have the same size, and cover is made after button, so it lies on top until it
        // is switched off.
        const auto button = widget("button", canvas), cover = widget("cover", canvas), away = widget("away", canvas);
        for (const auto& object : {button, cover, away}) object->add<Image>();
        button->add<Selectable>();
        widget("label", button)->add<Text>();
        away->rect()->setAt({5000, 0});
        // Two seconds in which the click on the button has to wait, as cover is still active.
        steps(20);
        cover->setActive(covered);
        // A case with a fault to look for must end with 1, the others with 0.
        EXPECT_EQ(Engine::run(), *fault ? 1 : 0) << name;
        EXPECT_THAT(log(), testing::HasSubstr(fault)) << name;
    }
}
