/*
 * Checks the order in which components hear of their lives, from creation through steps to
 * destruction. Witness components report their callbacks as words such as a.created,
 * Witness::take() hands over what has gathered since the last take, and the cases compare that
 * with a literal list. Objects come from make or from a JSON template that Scene::instantiate
 * copies. Where earlier callbacks are of no concern, a case takes them first, or they would turn
 * up in its list.
 */
#include "core/json.h"
#include "engine/template_reader.h"
#include "tests/engine/witness.h"

using namespace engine;

namespace {

// The result stays out of the scene until Scene::instantiate copies it, and one template may be
// copied several times.
Ref<SceneObject> parse(const std::string& json) { return TemplateReader("made").read(parseJson(json), "made"); }

}  // namespace

TEST_F(Witnessed, ACopyIsCreatedWholeBeforeAnythingInItIsEnabled) {
    const auto source = parse(
        R"({"name": "a", "Witness": {}, "children": [{"name": "b", "Witness": {}}, {"name": "c", "active": false, "Witness": {}}]})");
    EXPECT_EQ(Witness::take(), "");  // a template is inert
    const auto copy = Scene::instantiate(Link<SceneObject>(source));
    EXPECT_EQ(Witness::take(), "a.created b.created a.enabled b.enabled");
    // A frame of 0.001 seconds is too short for a fixed step, so no fixed stands between started
    // and frame.
    steps(1, 0.001f);
    EXPECT_EQ(Witness::take(), "a.started b.started a.frame b.frame a.gui b.gui");
    // c came with the copy but inactive, so it hears created only now that it is first switched
    // on. Its started would need another step.
    copy->find("c")->setActive(true);
    EXPECT_EQ(Witness::take(), "c.created c.enabled");
}

TEST_F(Witnessed, WhatIsAddedWhileACopyIsMadeIsEnabledWithIt) {
    Witness::act = [](Witness& self, const std::string& what) {
        // b is born while a hears created, which is before c hears it. Enabling still reaches c
        // first, as b joined the children later.
        if (what == "created" && self.object().name() == "a") make("b", &self.object());
    };
    Scene::instantiate(
        Link<SceneObject>(parse(R"({"name": "a", "Witness": {}, "children": [{"name": "c", "Witness": {}}]})")));
    EXPECT_EQ(Witness::take(), "a.created b.created c.created a.enabled c.enabled b.enabled");
}

TEST_F(Witnessed, OnlyTheComponentOrTheWholeObjectIsSwitchedOff) {
    const auto a = make("a");
    steps(1);
    Witness::take();
    const auto witness = a->get<Witness>();
    witness->setEnabled(false);
    steps(1);
    EXPECT_EQ(Witness::take(), "a.disabled");  // no steps
    witness->setEnabled(true);
    EXPECT_EQ(Witness::take(), "a.enabled");
    // Switching off the whole object tells hidden, where the component alone told disabled; coming
    // back is enabled in both cases.
    a->setActive(false);
    EXPECT_EQ(Witness::take(), "a.hidden");
    steps(2);
    EXPECT_EQ(Witness::take(), "");
    a->setActive(true);
    EXPECT_EQ(Witness::take(), "a.enabled");  // created and started once only
}

TEST_F(Witnessed, DestroyingTakesEffectAtOnceAndFreesLater) {
    const auto parent = make("a"), child = make("b", parent);
    const Link<Witness> witness = child->get<Witness>();
    steps(1);
    Witness::take();
    Scene::destroy(parent);
    // The links turn false before any step, though destroyed is told only in the next one.
    EXPECT_FALSE(parent);
    EXPECT_FALSE(child);
    EXPECT_FALSE(witness);
    EXPECT_THROW(witness->order = 1, NullReferenceError);
    // A dead link still equals another dead link to the same object, so comparing needs no check
    // beforehand.
    EXPECT_EQ(child, Link<SceneObject>(child));
    EXPECT_FALSE(Scene::find("b"));
    EXPECT_EQ(Witness::take(), "a.hidden b.hidden");
    steps(1);
    EXPECT_EQ(Witness::take(), "a.destroyed b.destroyed");
    Scene::destroy(parent);  // harmless on none
}

TEST_F(Witnessed, CallbacksMaySwitchEachOtherOff) {
    Witness::act = [](Witness& self, const std::string& what) {
        if (what != "created" || self.object().name() != "a") return;
        // b is switched off before its own turn comes, so it hears nothing, not even created.
        self.object().find("b")->setActive(false);
    };
    Scene::instantiate(
        Link<SceneObject>(parse(R"({"name": "a", "Witness": {}, "children": [{"name": "b", "Witness": {}}]})")));
    steps(1, 0.001f);
    EXPECT_EQ(Witness::take(), "a.created a.enabled a.started a.frame a.gui");
}

TEST_F(Witnessed, WhoLeavesInACallbackTakesNoneFromItsNeighbour) {
    const auto source =
        parse(R"({"name": "a", "children": [{"name": "b", "Witness": {}}, {"name": "c", "Witness": {}}]})");
    for (const std::string when : {"created", "enabled", "hidden"}) {
        Witness::act = [&](Witness& self, const std::string& what) {
            // b leaves while the children of a are being told, and c, the next in line, must not
            // be skipped.
            if (what == when && self.object().name() == "b") Scene::destroy(Link<SceneObject>(&self.object()));
        };
        const auto copy = Scene::instantiate(Link<SceneObject>(source));
        // Brings on hidden, so that each round can hear all three words from c.
        copy->setActive(false);
        const std::string heard = Witness::take();
        for (const char* what : {"c.created", "c.enabled", "c.hidden"})
            EXPECT_THAT(heard, testing::HasSubstr(what)) << when;
    }
}

TEST_F(Witnessed, AComponentThatFailsEverywhereNeverStopsTheOthers) {
    for (const char* what :
         {"created", "enabled", "started", "fixed", "frame", "gui", "hidden", "destroyed", "paused"}) {
        Witness::throwsIn = "";
        make("a");
        make("b");
        // Set before c is made, because created and enabled come with the making.
        Witness::throwsIn = what;
        const auto late = make("c");
        // Each frame lasts one fixed step of 0.02 seconds, so fixed gets its turn as well.
        steps(2, 0.02f);
        Engine::away(TimeSpan::fromSeconds(1));
        Witness::only = what;
        Witness::take();
        for (const char* name : {"a", "b", "c"}) {
            if (std::string(what) == "hidden" || std::string(what) == "destroyed") Scene::destroy(Scene::find(name));
        }
        steps(1, 0.02f);
        // Where the objects went above, find gives none, which destroy accepts.
        for (const char* name : {"a", "b", "c"}) Scene::destroy(Scene::find(name));
        steps(1);
        EXPECT_TRUE(Log::contains(std::string("failed in ") + what)) << what;
        EXPECT_FALSE(late);
        Witness::only = "";
    }
}

TEST_F(Witnessed, ComponentsAreSteppedByOrderThenByAge) {
    const auto late = make("late"), first = make("a"), second = make("b");
    late->get<Witness>()->order = 100;
    // Classes are sorted when they are born, so the order is set in a template.
    Scene::destroy(late);
    // This one is older than c, so it is the order of 100 and not its age that puts it last.
    Scene::instantiate(Link<SceneObject>(parse(R"({"name": "late", "Witness": {"order": 100}})")));
    make("c");
    steps(1);
    Witness::only = "frame";
    Witness::take();
    steps(1);
    EXPECT_EQ(Witness::take(), "a.frame b.frame c.frame late.frame");
}

TEST_F(Witnessed, TheDeviceTellsInTheOrderThatSavesCountOn) {
    make("a");
    make("b")->setActive(false);  // told as well
    steps(1);
    Witness::take();
    Engine::away(TimeSpan::fromHours(1));
    EXPECT_EQ(Witness::take(), "a.unfocused b.unfocused a.paused b.paused a.resumed b.resumed a.focused b.focused");
    Witness::only = "unfocused paused quit destroyed";
    // The code is kept until run, which tells the components the end and then returns it.
    Engine::quit(3);
    EXPECT_EQ(Engine::run(), 3);
    EXPECT_EQ(Witness::take(), "a.unfocused b.unfocused a.paused b.paused a.quit b.quit a.destroyed b.destroyed");
    EXPECT_FALSE(Engine::isPlaying());
}
