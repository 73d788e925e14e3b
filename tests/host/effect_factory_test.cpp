/*
 * Emits effects from pools and follows their copies until they are back. Requests answer with
 * futures, which finished() completes by running the engine. Copies return when their time is up
 * or on cancel(), and a capped pool shows by its next success or refusal whether one was lost.
 */
#include "host/pools/effect_factory.h"

#include "host/schedule/scheduler.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

using engine::Link;
using engine::Scene;

class Effects : public RunningEngine {
protected:
    // Members are initialised before this body runs, so the factory already exists when the
    // scheduler's constructor is set.
    Effects() { SchedulerFactory::setConstructor(&make<Scheduler>); }
    template <class F>
    static F finished(F future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }, 10));
        return future;
    }
    EffectFactory::Emission emit(float duration = 0) {
        return finished(factory->emitEffectToWorld(spark, duration, {1, 2, 3}, {}));
    }

    const std::string spark = "Common/label";
    const Ref<EffectFactory> factory = EffectFactory::instance();
};

TEST_F(Effects, GoBackToTheirPoolWhenTheirTimeIsUp) {
    const auto effect = emit(2)->value();
    // Kept apart from the effect, which lets go of its object at the end, while the copy itself
    // stays in the pool, inactive.
    const auto copy = effect->sceneObject();
    EXPECT_EQ(copy->position(), Vector3(1, 2, 3));
    const auto holder = Scene::find("labelPool");
    ASSERT_TRUE(holder);
    EXPECT_EQ(holder->parent(), Scene::find("EffectFactoryPool"));
    EXPECT_EQ(holder->children().size(), 5u);  // the one that plays among them
    // A step is a tenth of a second: 1.5 seconds are over here and 2.5 after the next ten, on
    // either side of the 2 asked for.
    steps(15);
    EXPECT_TRUE(copy->active());
    steps(10);
    EXPECT_FALSE(copy->active());
    EXPECT_FALSE(effect->sceneObject());
}

TEST_F(Effects, ACappedPoolRefusesMore) {
    const auto pool = finished(factory->initEffectPool(spark, 2, true));
    EXPECT_TRUE(pool->isSuccess());
    // A second call for the same effect succeeds at once and leaves the cap at 2, as the third
    // emission below shows.
    EXPECT_TRUE(factory->initEffectPool(spark, 9)->value().get<bool>());
    const auto first = emit()->value(), second = emit()->value();
    EXPECT_EQ(emit()->exception().message(), "Effect [Common/label] has been max capped");
    first->cancel();
    // Cancelling twice gives back one place, not two: the next emission succeeds and the one after
    // it is refused.
    first->cancel();
    EXPECT_TRUE(emit()->isSuccess());
    EXPECT_TRUE(emit()->isFailure());
    // Even when its object was destroyed from outside, a cancelled effect frees its place under
    // the cap.
    Scene::destroy(second->sceneObject());
    second->cancel();
    EXPECT_TRUE(emit()->isSuccess());
}

TEST_F(Effects, AFailureReachesWhoeverAskedAndLosesNoCopy) {
    finished(factory->initEffectPool(spark, 1, true));
    const auto place = Scene::create("place");
    const auto at = [&] { return finished(factory->emitEffectAtTransform(spark, 0, {1, 0, 0}, {}, place)); };
    const auto effect = at()->value();
    EXPECT_EQ(effect->sceneObject()->parent(), place);
    effect->cancel();
    Scene::destroy(place);
    EXPECT_TRUE(at()->isFailure());
    // With a cap of one, this succeeds only if the failed attempt at the destroyed place gave its
    // copy back.
    EXPECT_TRUE(emit()->isSuccess());

    EXPECT_TRUE(finished(factory->initEffectPool("Common/nothing", 1))->isFailure());
    EXPECT_TRUE(finished(factory->emitEffectToWorld("Common/nothing", 0, {}, {}))->isFailure());
}

}  // namespace
}  // namespace TorqStage
