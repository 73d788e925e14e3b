#pragma once

#include "core/json.h"
#include "engine/template_reader.h"
#include "engine/widgets.h"
#include "host/schedule/scheduler.h"
#include "tests/engine/running_engine.h"
#include "ui/element_collections.h"
#include "ui/register.h"
#include "ui/scope.h"

using namespace TorqStage::UI;

// Shared templates name it; only the game has it.
struct RichFontChangerLateBinding : engine::Component {
    BOOST_DESCRIBE_CLASS(RichFontChangerLateBinding, (engine::Component), (), (), ())
};

// A screen with an empty canvas. Templates are written in place, and a model is shown by whatever a template makes.
class Screen : public RunningEngine {
protected:
    Screen() {
        registerUIClasses();
        engine::Components::add<RichFontChangerLateBinding>();
        SchedulerFactory::setConstructor(&make<TorqStage::Scheduler>);
        canvas = engine::Scene::create("canvas");
        canvas->add<engine::Canvas>();
        canvas->add<engine::EventSystem>();
        steps(1);
    }
    static Ref<engine::SceneObject> parse(const std::string& json, const std::string& name = "made") {
        return engine::TemplateReader(name).read(parseJson(json), name);
    }
    engine::Link<engine::SceneObject> place(const std::string& json) {
        return engine::Scene::instantiate(engine::Link<engine::SceneObject>(parse(json)), canvas);
    }
    // The template's root carries the scope.
    engine::Link<engine::SceneObject> show(const Element& model, const std::string& json) {
        const auto root = place(json);
        root->getOrAdd<TorqScope>()->setProperty(Ref<PropertySource>(model.map()));
        steps(1);
        return root;
    }
    static std::string textOf(const engine::Link<engine::SceneObject>& object) {
        return object->getInChildren<engine::Text>(true)->text();
    }
    static void click(engine::SceneObject& object) {
        const auto corners = object.rect()->corners();
        const Vector2 middle = (corners[0] + corners[2]) / 2;
        engine::Input::push({engine::Input::Event::Kind::Down, middle});
        steps(1, 0.02f);
        engine::Input::push({engine::Input::Event::Kind::Up, middle});
        steps(1, 0.02f);
    }

    engine::Link<engine::SceneObject> canvas;
};
