// Writing properties that binders watch, beside a bare event; and building a panel.

#include "bench/beside.h"
#include "bench/running_engine.h"
#include "core/json.h"
#include "engine/template_reader.h"
#include "engine/widgets.h"
#include "ui/register.h"
#include "ui/scope.h"
#include "ui/widget_binder.h"

namespace {

using namespace TorqStage::UI;

// Watches a number and shows it nowhere, so that only the way to it is measured.
struct CountingBinder : WidgetBinder {
    void monitorProperties() override {
        watch<int>("number", [this](int number) { sum += number; });
    }
    long sum = 0;
};

// One write for so many binders. The first may cost as much as 40 fires, each further one 5.
void write(benchmark::State& state) {
    const RunningEngine running;
    const auto root = engine::Scene::create("panel");
    UIElement model;
    root->add<TorqScope>()->setProperty(Ref<PropertySource>(model.map()));
    const int binders = static_cast<int>(state.range(0));
    for (int i = 0; i < binders; ++i) engine::Scene::create("widget", root)->add<CountingBinder>();
    engine::Engine::step();
    SmartEvent<int> event;
    long sum = 0;
    const auto listening = event.register_([&sum](const int& number) { sum += number; });
    beside(
        state, 40 + 5 * (binders - 1), 1000,
        [&] {
            for (int i = 0; i < 1000; ++i) model.write("number", i);
        },
        [&] {
            for (int i = 0; i < 1000; ++i) event.fire(i);
        });
    benchmark::DoNotOptimize(sum);
}

void buildPanel(benchmark::State& state) {
    const RunningEngine running;
    registerUIClasses();
    std::string json = R"({"rect": {}, "TorqScope": {}, "children": [)";
    for (int i = 0; i < 100; ++i)
        json +=
            (i ? "," : "") +
            fmt::format(
                R"({{"name": "w{}", "rect": {{}}, "Image": {{"sprite": "basic/row"}}, "TorqNamespaceScope": {{}}, "WidgetBinder": {{}},
            "children": [{{"name": "label", "rect": {{"anchor": "fill"}}, "Text": {{"text": "{{text}}"}}, "WidgetTextBinder": {{}}}}]}})",
                i);
    const auto source = engine::TemplateReader("panel").read(parseJson(json + "]}"), "panel");
    for (auto _ : state) {
        const auto panel = engine::Scene::instantiate(engine::Link<engine::SceneObject>(source));
        engine::Engine::step();  // everything starts
        state.PauseTiming();
        engine::Scene::destroy(panel);
        engine::Engine::step();
        state.ResumeTiming();
    }
}

BENCHMARK(write)->Name("UI/WriteProperty")->ArgName("binders")->Arg(1)->Arg(10)->Arg(100)->UseManualTime();
BENCHMARK(buildPanel)->Name("UI/BuildPanelOf200Widgets")->Unit(benchmark::kMicrosecond);

}  // namespace
