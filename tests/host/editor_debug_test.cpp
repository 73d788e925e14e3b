#include "host/debug/editor_debug.h"

#include "engine/graphic.h"
#include "host/debug/draw_bounds.h"
#include "host/schedule/scheduler.h"
#include "tests/engine/running_engine.h"

using namespace TorqStage;

class EditorDebugTest : public RunningEngine {};

TEST_F(EditorDebugTest, NotesReachTheLogAtTheirLevel) {
    EditorDebug::log(7);
    EditorDebug::logFormat("{0} eggs", 3);
    EditorDebug::logWarningFormat("{0} of {1}", 1, 2);
    const auto warnings = engine::Log::last(engine::Log::Level::Warning, 1);
    const auto all = engine::Log::last(engine::Log::Level::Info, 3);
    EXPECT_EQ(all, (std::vector<std::string>{"7", "3 eggs", "1 of 2"}));
    EXPECT_EQ(warnings, (std::vector<std::string>{"1 of 2"}));
}

TEST_F(EditorDebugTest, ABoxIsOutlinedForAMoment) {
    SchedulerFactory::setConstructor(&make<Scheduler>);
    drawBounds({{5, 3, 1}, {2, 1, 9}});
    const auto outline = engine::Scene::find("_Bounds");
    ASSERT_TRUE(outline);
    ASSERT_EQ(outline->children().size(), 4u);
    EXPECT_EQ(outline->children()[3]->position(), Vector3(7, 3, 1));
    EXPECT_EQ(outline->children()[3]->get<engine::SpriteRenderer>()->size().y, 2);
    steps(3);
    EXPECT_FALSE(outline);
}
