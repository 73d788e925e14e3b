/*
 * Takes components and scene objects out of their pools and puts them back, watching where they
 * rest, whether they are active and what happens when one fails or has been destroyed. Egg is a
 * component that counts its clearings and can be made to throw. The component pool is tested for
 * reuse and clean-up, the capped pool for its limit. The links used here turn false once their
 * object is destroyed, and several checks rest on that.
 */
#include "host/pools/component_pool.h"

#include "engine/resources.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

using engine::Link;
using engine::Scene;
using engine::SceneObject;

struct Egg final : engine::Component, IPoolableComponent {
    void clear() override {
        // Counted before the throw, so a failed clearing is counted too.
        ++cleared;
        if (rotten) throw Error("a rotten egg");
    }
    void start() override { object().setActive(true); }
    bool inPool() const override { return pooled; }
    void setInPool(bool inPool) override { pooled = inPool; }
    bool rotten = false, pooled = false;
    int cleared = 0;

    BOOST_DESCRIBE_CLASS(Egg, (engine::Component), (), (), ())
};

class Pools : public RunningEngine {
protected:
    static Link<Egg> lay() { return Scene::create("egg")->add<Egg>(); }
    static Ref<SceneObject> spark() {
        // The static pointer keeps the template owned after the function has returned.
        static Ref<SceneObject> made;
        return made = engine::Resources::load<SceneObject>("Common/label");
    }
};

TEST_F(Pools, ActorsRestBelowTheirPoolAndStartAnew) {
    const auto pool = std::make_shared<ComponentPool<Egg>>("eggPool", &Pools::lay);
    // The pool makes an object with its own name in the scene, below which resting eggs are kept.
    // An egg that is taken out loses this parent.
    const auto holder = Scene::find("eggPool");
    ASSERT_TRUE(holder);
    const auto egg = pool->pop();
    EXPECT_FALSE(egg->object().parent());
    EXPECT_TRUE(egg->object().active());
    EXPECT_FALSE(egg->inPool());

    pool->push(egg);
    EXPECT_TRUE(egg->inPool());
    EXPECT_EQ(egg->cleared, 1);
    EXPECT_FALSE(egg->object().activeSelf());
    EXPECT_EQ(egg->object().parent(), holder);
    EXPECT_EQ(pool->pop(), egg);

    pool->push(egg);
    // Disposing destroys the resting egg together with the holder, so both links turn false.
    pool->dispose();
    EXPECT_FALSE(egg);
    EXPECT_FALSE(holder);
}

TEST_F(Pools, AnActorThatFailsOrIsGoneDoesNotHarmThePool) {
    const auto pool = std::make_shared<ComponentPool<Egg>>("eggPool", &Pools::lay);
    const auto egg = pool->pop(), lost = pool->pop();
    egg->rotten = true;
    // The error from clear() is logged and goes no further; the egg is switched off and stays
    // usable, as the last pop shows.
    pool->push(egg);
    EXPECT_TRUE(engine::Log::contains("a rotten egg"));
    EXPECT_FALSE(egg->object().active());
    pool->push(lost);
    Scene::destroy(Link<SceneObject>(&lost->object()));
    EXPECT_EQ(pool->pop(), egg);  // the destroyed one is an empty place
}

TEST_F(Pools, EffectsHaveALimit) {
    const auto pool = std::make_shared<MaxCappedSceneObjectPool>(spark(), 2);
    EXPECT_TRUE(Scene::find("labelPool"));
    // Both places are filled from the start, and the name of the pool is made from that of the
    // template, "label".
    EXPECT_EQ(pool->count(), 2);
    const auto one = pool->pop(), two = pool->pop();
    EXPECT_TRUE(one->active());
    EXPECT_FALSE(pool->pop());
    one->setActive(false);  // it has burnt out
    pool->push(one);
    // currentCount tells how many are out: two were taken and one has come back, so it is 1, and
    // just one more can be taken.
    EXPECT_EQ(pool->currentCount(), 1);
    EXPECT_EQ(pool->pop(), one);
    EXPECT_FALSE(pool->pop());
    pool->push(one);
    // Destroyed while it rests in the pool. The next pop must replace it rather than return a dead
    // link or count it against the limit.
    Scene::destroy(one);
    pool->setAutoActivate(false);
    const auto hidden = pool->pop();  // an empty place counts for nothing
    ASSERT_TRUE(hidden);
    EXPECT_FALSE(hidden->activeSelf());
    EXPECT_EQ(pool->currentCount(), 2);
}

}  // namespace
}  // namespace TorqStage
