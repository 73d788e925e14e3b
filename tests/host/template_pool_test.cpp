/*
 * Checks pools that copy a template object, lend the copies out and take them back. One pool hands
 * out a component of the copy, the other the copy itself. The component used here throws whenever
 * it is tidied up, which must not keep a copy from returning to its pool.
 */
#include "host/pools/template_pool.h"

#include "engine/resources.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

struct Shell final : PoolSceneObject {
    void clear() override {
        // Counting comes before the throw, so failed calls are counted too.
        ++cleared;
        throw Error("a broken shell");
    }
    int cleared = 0;

    BOOST_DESCRIBE_CLASS(Shell, (PoolSceneObject), (), (), ())
};

class TemplatePools : public RunningEngine {};

TEST_F(TemplatePools, CopiesRestBelowTheRootAndAreTidiedUp) {
    const auto root = engine::Scene::create("nest");
    const auto source = engine::Resources::load<engine::SceneObject>("Common/label");
    const auto pool = std::make_shared<CustomSceneObjectPool<Shell>>(root, source, 2);
    EXPECT_EQ(pool->count(), 2);
    EXPECT_EQ(root->children().size(), 2u);

    const auto shell = pool->pop();
    EXPECT_TRUE(shell->object().active());
    pool->push(shell);
    EXPECT_EQ(shell->cleared, 2);
    EXPECT_TRUE(engine::Log::contains("a broken shell"));
    EXPECT_FALSE(shell->object().activeSelf());
    EXPECT_EQ(shell->object().parent(), root);

    pool->setAutoActivate(false);
    // Of the two copies waiting, the one pushed last comes out first.
    EXPECT_EQ(pool->pop(), shell);
    EXPECT_FALSE(shell->object().activeSelf());
    pool->dispose();
    // Disposing also destroys the root the pool was given.
    EXPECT_FALSE(root);
    EXPECT_FALSE(shell);
}

TEST_F(TemplatePools, ACopyThatFailsToTidyItselfUpIsUsedAgainAllTheSame) {
    const auto pool =
        std::make_shared<BasicSceneObjectPool>(engine::Resources::load<engine::SceneObject>("Common/label"));
    const auto copy = pool->pop();
    // The component is added after the copy was popped, and push() still finds and clears it.
    const auto shell = copy->add<Shell>();
    pool->push(copy);
    EXPECT_EQ(shell->cleared, 1);
    EXPECT_EQ(pool->pop(), copy);
}

}  // namespace
}  // namespace TorqStage
