/*
 * Writes debug notes and looks for what they leave behind. Plain notes are read back from the
 * engine's log, while screen notes and box outlines are looked up among the running engine's texts
 * and scene objects. Screen checks come after a step, once the lines have been drawn.
 */
#include "host/debug/editor_debug.h"

#include <thread>

#include "engine/graphic.h"
#include "engine/gui.h"
#include "host/debug/gui_debug.h"
#include "host/schedule/scheduler.h"
#include "tests/engine/running_engine.h"

using namespace TorqStage;

class EditorDebugTest : public RunningEngine {};

TEST_F(EditorDebugTest, NotesReachTheLogAtTheirLevel) {
    EditorDebug::log(7);
    EditorDebug::logFormat("{0} eggs", 3);
    EditorDebug::logWarningFormat("{0} of {1}", 1, 2);
    const auto warnings = engine::Log::last(engine::Log::Level::Warning, 1);
    // Asking from Info upwards brings the warning along, oldest line first, so "1 of 2" is in both
    // answers.
    const auto all = engine::Log::last(engine::Log::Level::Info, 3);
    EXPECT_EQ(all, (std::vector<std::string>{"7", "3 eggs", "1 of 2"}));
    EXPECT_EQ(warnings, (std::vector<std::string>{"1 of 2"}));
}

TEST_F(EditorDebugTest, TheScreenShowsTheLastLinesAndWhateverGoesWrongOnAnyThread) {
    GUIDebug::logErrors();
    for (int i = 1; i <= 23; ++i) GUIDebug::log("egg", i);
    engine::Log::info("all is well");
    // Joined here, so the error is logged before the step that draws it.
    std::thread([] { engine::Log::error("a rotten egg"); }).join();
    engine::Log::exception(Error("no egg"));
    steps(1);
    EXPECT_FALSE(engine::Gui::shown("egg, 4"));
    for (const char* line : {"egg, 5", "egg, 23", "a rotten egg"}) EXPECT_TRUE(engine::Gui::shown(line)) << line;
    EXPECT_FALSE(engine::Gui::shown("all is well"));
    GUIDebug::clear();
    steps(1);
    EXPECT_FALSE(engine::Gui::shown("egg, 23"));
}

TEST_F(EditorDebugTest, ABoxIsOutlinedForAMoment) {
    SchedulerFactory::setConstructor(&make<Scheduler>);
    // The second triple is half the box's size: the fourth side stands at x = 5 + 2 = 7 and is 2 *
    // 1 = 2 high.
    GUIDebug::drawBounds({{5, 3, 1}, {2, 1, 9}});
    const auto outline = engine::Scene::find("_Bounds");
    ASSERT_TRUE(outline);
    ASSERT_EQ(outline->children().size(), 4u);
    EXPECT_EQ(outline->children()[3]->position(), Vector3(7, 3, 1));
    EXPECT_EQ(outline->children()[3]->get<engine::SpriteRenderer>()->size().y, 2);
    steps(3);
    EXPECT_FALSE(outline);
}
