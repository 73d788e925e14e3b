/*
 * Builds small object trees from JSON and runs the helpers for searching, moving and marking
 * objects on them. Searches are checked by the order and the depth of what they find, copies of a
 * place by position, parent and layer. The marker test needs a scheduler, since the sphere is
 * hidden again after some steps.
 */
#include "host/scene_extension.h"

#include "core/json.h"
#include "engine/graphic.h"
#include "engine/template_reader.h"
#include "host/debug/debug_util.h"
#include "host/schedule/scheduler.h"
#include "tests/engine/running_engine.h"

using namespace TorqStage;

class SceneExtension : public RunningEngine {
protected:
    // The JSON does not name its root: "top" comes from the reader, and the paths checked below
    // begin with it.
    static engine::Link<engine::SceneObject> place(const std::string& json) {
        return engine::Scene::instantiate(
            engine::Link<engine::SceneObject>(engine::TemplateReader("top").read(parseJson(json), "top")));
    }
    // Objects have names of one letter, so the joined text shows which were found and in what
    // order.
    static std::string names(const SceneObjectExtension::Objects& objects) {
        std::string all;
        for (const auto& object : objects) all += object->name();
        return all;
    }
};

TEST_F(SceneExtension, ObjectsAreFoundByTheirPlaceInTheTree) {
    const auto top =
        place(R"({"children": [{"name": "P", "Image": {}, "children": [{"name": "Q", "Image": {}, "tag": "egg"}]},
        {"name": "R", "active": false, "children": [{"name": "S", "Image": {}, "tag": "egg"}]}, {"name": "T"}]})");
    // Each child is followed by its own children before the next one, and the inactive R is
    // included.
    EXPECT_EQ(names(SceneObjectExtension::getAllDescendants(*top)), "PQRST");
    EXPECT_EQ(names(SceneObjectExtension::getChildWithTag(*top, "egg")), "QS");
    const auto first = SceneObjectExtension::getFirstGenDescendantComponents<engine::Image>(*top);
    // The search stops at the first image on each branch: P hides Q, while R has none, so S below
    // it is found.
    ASSERT_EQ(first.size(), 2u);
    EXPECT_EQ(first[1]->object().name(), "S");
    const auto s = TransformExtension::findChildRecursive(*top, "S");
    EXPECT_EQ(TransformExtension::fullPath(*s), "top\\R\\S");
    // The object given is searched as well, and "top" already contains an "o".
    EXPECT_EQ(TransformExtension::findChildContainsName(*top, "o"), top);
    // Inactive children are not counted: P is 0, R is skipped and T is 1, so 2 lies past the end.
    EXPECT_EQ(TransformExtension::getActiveChild(*top, 1)->name(), "T");
    EXPECT_FALSE(TransformExtension::getActiveChild(*top, 2));
    EXPECT_TRUE(SceneObjectExtension::isDescendantOf(*s, *top));
    EXPECT_FALSE(SceneObjectExtension::isDescendantOf(*top, *top));
}

TEST_F(SceneExtension, AnObjectTakesAnothersPlace) {
    // The scaled parent makes local and world positions differ, so mixing them up would show.
    const auto top = place(R"({"scale": 2, "children": [{"name": "old", "at": [3, 4], "scale": 5, "layer": 2}]})");
    const auto fresh = engine::Scene::create("new");
    const auto old = top->find("old");
    SceneObjectExtension::copyPasteTransform(*old, *fresh, true);
    EXPECT_EQ(fresh->parent(), top);
    EXPECT_EQ(fresh->position(), old->position());
    EXPECT_EQ(fresh->layer(), 2);
    // Holds the values of this moment, so moving the object afterwards does not change what is
    // pasted back.
    const TransformHolder before(*old);
    old->setPosition({});
    before.pasteTo(*old);
    EXPECT_EQ(old->position(), fresh->position());
    TransformExtension::addChild(*fresh, old);
    // The new child moves to its parent's origin and does not keep its place in the world.
    EXPECT_EQ(old->localPosition(), Vector3());
}

TEST_F(SceneExtension, AMarkedPlaceIsShownForAWhile) {
    SchedulerFactory::setConstructor(&make<Scheduler>);
    const Colour red{1, 0, 0, 1};
    DebugUtil::showSphereAt({1, 2, 0}, red, 3);
    // The name contains the colour, so a second call with the same colour finds this sphere again
    // and moves it.
    const auto sphere = engine::Scene::find("debuggingSphere_" + red.toString());
    ASSERT_TRUE(sphere);
    steps(2);
    // The time starts over: first due after step 3, the sphere now stays until step 5. It is still
    // there after four steps and gone after six.
    DebugUtil::showSphereAt({5, 2, 0}, red, 3);
    EXPECT_EQ(sphere->position().x, 5);
    steps(2);
    EXPECT_TRUE(sphere->active());
    steps(2);
    EXPECT_FALSE(sphere->active());
}
