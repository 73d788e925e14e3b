// What a frame, a template and a long list cost.

#include "bench/beside.h"
#include "bench/running_engine.h"
#include "core/json.h"
#include "engine/template_reader.h"
#include "engine/widgets.h"
#include "engine/window.h"

namespace {

using namespace engine;

// Adds up the frame times it is told, so each of these has a little work per frame. Idle overrides
// nothing, so only the number of idle ones can make a difference.
struct Stepping : Component {
    void onFrame(float delta) override { age += delta; }
    float age = 0;
};
struct Idle : Component {};

// Among 1,000 components that are stepped, 10,000 idle ones may cost little more than 100.
void idleComponents(benchmark::State& state) {
    const RunningEngine running;
    for (int i = 0; i < 1000; ++i) Scene::create("stepping")->add<Stepping>();
    for (int i = 0; i < 100; ++i) Scene::create("idle")->add<Idle>();
    // The 9,900 hang below one parent, so a single setActive call takes them in or out. The other
    // 100 stay active throughout: our side runs with 10,000 idle ones, the other with 100.
    const auto many = Scene::create("many");
    for (int i = 0; i < 9900; ++i) Scene::create("idle", many)->add<Idle>();
    const auto frames = [] {
        for (int i = 0; i < 10; ++i) Engine::step();
    };
    // What the switch itself costs in the next frame is spent in this extra step, outside the ten
    // measured ones.
    const auto prepare = [&](bool all) {
        many->setActive(all);
        Engine::step();
    };
    // Both sides run the same frames, and only what prepare switched on differs between them.
    beside(state, 1.3, 10, frames, frames, prepare);
}

constexpr char row[] = R"({"rect": {"size": [300, 60]}, "Image": {"sprite": "basic/row"}, "children": [
    {"name": "icon", "rect": {"size": [50, 50]}, "Image": {"sprite": "basic/egg"}}, {"name": "label", "rect": {"anchor": "fill"}, "Text": {"text": "Egg"}},
    {"name": "price", "rect": {"anchor": "right", "size": [80, 50]}, "Text": {"text": "12"}}]})";

// Fifty rows of four objects, beside the same made by hand.
void copyTemplate(benchmark::State& state) {
    const RunningEngine running;
    // Commas go between the rows and not before the first. The closing brackets are added where
    // the text is parsed.
    std::string json = R"({"rect": {}, "children": [)";
    for (int i = 0; i < 50; ++i) json += (i ? "," : "") + std::string(row);
    const auto source = TemplateReader("list").read(parseJson(json + "]}"), "list");
    const auto rowImage = Sprite::named("basic/row"), egg = Sprite::named("basic/egg");
    // Holds the newest list, whichever side made it, so that prepare can destroy it without
    // knowing the maker. It is still empty at the first call.
    Link<SceneObject> made;
    const auto byHand = [&] {
        const auto widget = [](const char* name, const Link<SceneObject>& parent, Vector2 size) {
            const auto object = Scene::create(name, parent);
            object->getOrAdd<Rect>()->setSize(size);
            return object;
        };
        made = widget("list", {}, {100, 100});
        for (int i = 0; i < 50; ++i) {
            const auto one = widget("row", made, {300, 60});
            one->add<Image>()->setSprite(rowImage);
            widget("icon", one, {50, 50})->add<Image>()->setSprite(egg);
            const auto label = widget("label", one, {300, 60});
            // The template says "fill" here; by hand that is the corners {0, 0} and {1, 1}. The
            // price below gets {1, 0.5} twice for "right".
            label->rect()->setAnchors({0, 0}, {1, 1});
            label->add<Text>()->setText("Egg");
            const auto price = widget("price", one, {80, 50});
            price->rect()->setAnchors({1, 0.5f}, {1, 0.5f});
            price->add<Text>()->setText("12");
        }
    };
    // One item is a whole list: the root and 50 rows of four, so 201 objects.
    beside(
        state, 3, 1, [&] { made = Scene::instantiate(Link<SceneObject>(source)); }, byHand,
        [&](bool) {
            // The former list goes and a frame passes before either side starts, so the clearing
            // up is in neither time.
            Scene::destroy(made);
            Engine::step();
        });
}

// A text that changes in one of 1,000 rows, beside one of 50.
void oneRowOfMany(benchmark::State& state) {
    const RunningEngine running;
    const auto canvas = Scene::create("canvas");
    canvas->add<Canvas>();
    const auto source = TemplateReader("row").read(parseJson(row), "row");
    const auto list = [&](int rows) {
        const auto made = Scene::instantiate(Link<SceneObject>(TemplateReader("list").read(
                                                 parseJson(R"({"rect": {}, "Stack": {"fit": true}})"), "list")),
                                             canvas);
        for (int i = 0; i < rows; ++i) Scene::instantiate(Link<SceneObject>(source), made);
        // Both lists start switched off. From then on prepare keeps exactly one of them active.
        made->setActive(false);
        return made;
    };
    const auto many = list(1000), few = list(50);
    const auto change = [](const Link<SceneObject>& list) {
        const auto text = list->children().front()->find("label")->get<Text>();
        return [text, count = 0]() mutable {
            // The texts run "Egg 1" to "Egg 9", then "Egg 0", so each differs from the one before
            // while the length stays the same. Each side has its own count.
            text->setText("Egg " + std::to_string(++count % 10));
            Engine::step();
        };
    };
    beside(state, 2, 1, change(many), change(few), [&](bool all) {
        many->setActive(all);
        few->setActive(!all);
        Engine::step();
    });
}

void drawing(benchmark::State& state) {
    const RunningEngine running;
    const auto canvas = Scene::create("canvas");
    canvas->add<Canvas>();
    const auto font = Resources::load<Font>("Font/Main");
    for (int i = 0; i < 2200; ++i) {
        const auto one = Scene::create("one", canvas);
        const auto rect = one->getOrAdd<Rect>();
        rect->setSize({60, 60});
        // 18 columns from -510 to 510 and 32 rows from -930 to 930 make 576 places. After that the
        // rows begin again at the first, so up to four objects share a place.
        rect->setAt({static_cast<float>(i % 18) * 60 - 510, static_cast<float>(i / 18 % 32) * 60 - 930});
        // Every eleventh is a text: 200 of the 2,200, which leaves 2,000 sprites.
        if (i % 11 > 0) {
            one->add<Image>()->setSprite(Sprite::named("basic/egg"));
            continue;
        }
        const auto text = one->add<Text>();
        text->setFont(font);
        text->setText(std::to_string(i));
    }
    // One step before the loop, so that the loop measures drawing alone, with the scene unchanged.
    Engine::step();
    for (auto _ : state) Window::draw();
}

// With manual time the library reports what beside hands it, which is our side only. The fixed 300
// iterations do away with trial runs.
BENCHMARK(idleComponents)->Name("Engine/IdleComponents")->UseManualTime()->Iterations(300);
BENCHMARK(copyTemplate)->Name("Engine/CopyTemplate")->UseManualTime();
BENCHMARK(oneRowOfMany)->Name("Engine/OneRowOfMany")->UseManualTime()->Iterations(300);
BENCHMARK(drawing)->Name("Engine/Draw2000SpritesAnd200Texts")->Unit(benchmark::kMillisecond);

}  // namespace
