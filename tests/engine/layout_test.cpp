#include <SDL_image.h>

#include "core/json.h"
#include "engine/files.h"
#include "engine/template_reader.h"
#include "engine/text_block.h"
#include "engine/widgets.h"
#include "engine/window.h"
#include "tests/engine/running_engine.h"

using namespace engine;

namespace {

class Widgets : public RunningEngine {
protected:
    Widgets() {
        canvas = Scene::create("canvas");
        canvas->add<Canvas>();
        canvas->add<EventSystem>();
        steps(1);
    }
    Link<SceneObject> place(const std::string& json) {
        const auto made =
            Scene::instantiate(Link<SceneObject>(TemplateReader("made").read(parseJson(json), "made")), canvas);
        steps(1);
        return made;
    }
    static Area areaOf(const SceneObject& object) {  // in the parent's space, from its lower left corner
        const Rect& rect = *object.rect();
        const Area outer = object.parent()->rect()->area(), inner = rect.area();
        return {object.localPosition().x + inner.x - outer.x, object.localPosition().y + inner.y - outer.y, inner.width,
                inner.height};
    }
    static Link<SceneObject> child(const Link<SceneObject>& object, int index) {
        return object->children().at(static_cast<std::size_t>(index));
    }
    Link<SceneObject> canvas;
};

}  // namespace

TEST_F(Widgets, AnchorsHoldOrStretch) {
    const std::pair<const char*, Area> cases[] = {
        {R"({"size": [100, 50]})", {150, 75, 100, 50}},
        {R"({"anchor": "top left", "at": [10, -20], "size": [100, 50]})", {10, 130, 100, 50}},
        {R"({"anchor": "fill", "inset": [10, 20, 30, 40]})", {10, 20, 360, 140}},
        {R"({"anchor": "fill bottom", "size": [0, 60]})", {0, 0, 400, 60}},
        {R"({"anchor": [0.5, 0.5, 0.5, 0.5], "pivot": [0, 1], "size": [10, 10]})", {200, 90, 10, 10}},
    };
    for (const auto& [rect, wanted] : cases) {
        const auto outer =
            place(std::string(R"({"rect": {"size": [400, 200]}, "children": [{"rect": )") + rect + "}]}");
        const Area found = areaOf(*child(outer, 0));
        EXPECT_EQ(found, wanted) << rect << ": " << found.x << " " << found.y << " " << found.width << " "
                                 << found.height;
    }
}

TEST_F(Widgets, TextsBreakIntoEvenLines) {
    const auto size = [font = Font::parse("Plain", R"({"faces": [{"file": "NotoSans-Bold.ttf"}]})")](
                          const char* text, float width) { return TextBlock(text, {font, 40, width}).size(); };
    const char* text = "A short film doubles everything for two hours";
    const Vector2 whole = size(text, 0);
    const Vector2 broken = size(text, whole.x * 0.95f);
    EXPECT_EQ(broken.y, 2 * whole.y);
    EXPECT_LT(broken.x, whole.x * 0.65f);
    EXPECT_EQ(size("everything", 50).y, whole.y) << "a word without room stays whole, and nothing follows it";
}

TEST_F(Widgets, KoreanTextsBreakBetweenWordsAndAreAsWideAsTheyAreDrawn) {
    const auto font = Font::parse("Korean", R"({"faces": [{"file": "NotoSansCJK-Bold.ttc", "index": 1}]})");
    const std::string word = "드래곤들이알을깨면승강기가돈을거두고";
    const float width = font->width({word, 0}, 40);
    EXPECT_NEAR(TextBlock(word, {font, 40}).size().x, width, 0.5f);
    const Vector2 two = TextBlock(word + " " + word, {font, 40, width * 1.5f}).size();
    EXPECT_NEAR(two.x, width, 0.5f);
}

TEST_F(Widgets, ListsPlaceTheirActiveChildrenAndFitThem) {
    const auto list = place(R"({"rect": {"size": [300, 50]}, "Stack": {"spacing": 10, "padding": 5, "fit": true},
        "children": [{"rect": {"size": [100, 40]}}, {"rect": {"size": [200, 60]}}]})");
    EXPECT_EQ(list->rect()->size(), (Vector2{300, 120}));
    EXPECT_EQ(areaOf(*child(list, 0)), (Area{100, 75, 100, 40}));
    child(list, 0)->setActive(false);
    steps(1);
    EXPECT_EQ(list->rect()->size().y, 70);
    EXPECT_EQ(areaOf(*child(list, 1)), (Area{50, 5, 200, 60}));

    const auto grid =
        place(R"({"rect": {"size": [250, 50]}, "Grid": {"cell": [100, 30], "spacing": [10, 5], "fit": true},
        "children": [{"rect": {}}, {"rect": {}}, {"rect": {}}]})");
    EXPECT_EQ(grid->rect()->size(), (Vector2{250, 65}));
    EXPECT_EQ(areaOf(*child(grid, 2)), (Area{0, 0, 100, 30}));

    const auto half = place(R"({"rect": {"size": [430, 50]}, "Grid": {"columns": 4, "cell": [100, 30],
        "spacing": [10, 5], "fit": true}, "children": [{"rect": {}}, {"rect": {}}]})");
    EXPECT_EQ(half->rect()->size(), (Vector2{210, 30}));

    const auto lines = place(R"({"rect": {"size": [430, 50]}, "Grid": {"columns": 2, "cell": [100, 30],
        "spacing": [10, 5], "fit": true}, "children": [{"rect": {}}, {"rect": {}}, {"rect": {}}]})");
    EXPECT_EQ(areaOf(*child(lines, 1)), (Area{110, 35, 100, 30}));
    EXPECT_EQ(areaOf(*child(lines, 2)), (Area{55, 0, 100, 30}));
}

TEST_F(Widgets, AWidgetMayEndItselfWhenItsSizeChanges) {
    struct Shy final : Component {
        void onRectChanged() override { Scene::destroy(Link<SceneObject>(&object())); }
    };
    const auto shy = place(R"({"rect": {}})");
    shy->add<Shy>();
    shy->rect()->setSize({10, 10});
    steps(1);
    EXPECT_FALSE(shy);
}

TEST_F(Widgets, AScrolledListNeverLeavesItsWindowEmpty) {
    const auto view = place(R"({"rect": {"size": [200, 100]}, "ScrollView": {"content": "content"}, "children": [
        {"name": "content", "rect": {"anchor": "fill top", "size": [0, 300]}}]})");
    const auto scroll = view->get<ScrollView>();
    int changes = 0;
    const auto listening = scroll->changed.register_([&](Vector2) { ++changes; });
    EXPECT_EQ(scroll->position().y, 1);
    steps(1);
    changes = 0;
    scroll->setPosition({0, 0});
    steps(1);
    EXPECT_EQ(areaOf(*child(view, 0)).y, 0);
    EXPECT_EQ(changes, 1);
    scroll->onWheel({0, -100});
    steps(30);
    EXPECT_EQ(scroll->position().y, 0);
    scroll->onWheel({0, 1000});
    steps(60);
    EXPECT_EQ(scroll->position().y, 1);
}

TEST_F(Widgets, AListGlidesEquallyFarHoweverOftenTheMouseReports) {
    using Kind = Input::Event::Kind;
    std::vector<float> places;
    for (const int reports : {1, 8}) {
        const auto view = place(R"({"rect": {"size": [200, 100]}, "Image": {}, "ScrollView": {"content": "content"},
            "children": [{"name": "content", "rect": {"anchor": "fill top", "size": [0, 3000]}}]})");
        const Vector2 middle = Window::size() / 2;
        Input::push({Kind::Down, middle});
        for (int i = 1; i <= 4 * reports; ++i) {
            Input::push({Kind::Move, middle + Vector2{0, 40.0f * static_cast<float>(i) / static_cast<float>(reports)}});
            if (i % reports == 0) steps(1, 0.016f);
        }
        Input::push({Kind::Up, middle + Vector2{0, 160}});
        steps(60, 0.016f);
        places.push_back(view->get<ScrollView>()->position().y);
        Scene::destroy(view);
    }
    EXPECT_LT(places[0], 0.9f);
    EXPECT_FLOAT_EQ(places[0], places[1]);
}

TEST_F(Widgets, TheCanvasAlwaysShowsAWholePhoneScreen) {
    EXPECT_EQ(canvas->get<Canvas>()->pixels(), (Vector2{540, 960}));
    EXPECT_FLOAT_EQ(canvas->get<Canvas>()->factor(), 0.5f);
    EXPECT_EQ(canvas->rect()->size(), (Vector2{1080, 1920}));
}

TEST_F(Widgets, ControlsTellEachRealChangeOnce) {
    const auto slider = place(R"({"rect": {}, "Slider": {"max": 10}})")->get<Slider>();
    std::string heard;
    const auto listening = slider->changed.register_([&](float value) { heard += toText(value) + " "; });
    for (const float value : {5.0f, 5.0f, 50.0f, 12.0f, -1.0f}) slider->setValue(value);
    EXPECT_EQ(heard, "5 10 0 ");
    heard.clear();
    slider->setMin(2);
    EXPECT_EQ(heard, "2 ");
}

TEST_F(Widgets, EverybodyHearsWhatWasTypedThenThoughAListenerCorrectsIt) {
    const auto field = place(R"({"rect": {}, "Image": {}, "InputField": {}})")->get<InputField>();
    std::string heard;
    const auto correcting = field->changed.register_([&](const std::string& text) {
        if (text == "ab") field->setText("a long text that lies on the heap");
    });
    const auto noting = field->changed.register_([&](const std::string& text) { heard += text + "|"; });
    field->setText("ab");
    EXPECT_EQ(heard, "ab|a long text that lies on the heap|");
}

TEST_F(Widgets, TypingEditsOneLineAndEndsWithReturn) {
    const auto field = place(R"({"rect": {}, "Image": {}, "InputField": {"limit": 3}})")->get<InputField>();
    std::string changes, ends;
    const auto changing = field->changed.register_([&](const std::string& text) { changes += text + "|"; });
    const auto ending = field->ended.register_([&](const std::string& text) { ends += text + "|"; });
    EventSystem::current()->select(&field->object());
    using Kind = Input::Event::Kind;
    for (const char* letter : {"a", "é", "龍", "x"}) Input::push({Kind::Typed, {}, 0, Key::None, letter});
    steps(1);
    Input::push({Kind::KeyDown, {}, 0, Key::Backspace});
    Input::push({Kind::KeyDown, {}, 0, Key::Return});
    steps(1);
    EXPECT_EQ(changes, "a|aé|aé龍|aé|");
    EXPECT_EQ(ends, "aé|");
    field->clear();
    EXPECT_EQ(changes, "a|aé|aé龍|aé|");
    Input::push({Kind::Down, Window::size() / 2});  // still selected, and edited again
    Input::push({Kind::Typed, {}, 0, Key::None, "b"});
    steps(1);
    EXPECT_EQ(field->text(), "b");
    field->object().setActive(false);
    EXPECT_EQ(ends, "aé|b|");
}

TEST_F(Widgets, ErasingTakesWholeLetters) {
    const auto field = place(R"({"rect": {}, "Image": {}, "InputField": {}})")->get<InputField>();
    EventSystem::current()->select(&field->object());
    const std::pair<const char*, const char*> cases[] = {
        {"ab", "a"},    {"é", ""},    {"ae\u0301", "a"}, {"aกี้", "a"}, {"x👍🏽", "x"}, {"x👨‍👩‍👧", "x"},
        {"🇩🇪🇫🇷", "🇩🇪"}, {"x🇩🇪", "x"}, {"❤️", ""}};
    for (const auto& [before, after] : cases) {
        field->setText(before);
        Input::push({Input::Event::Kind::KeyDown, {}, 0, Key::Backspace});
        steps(1);
        EXPECT_EQ(field->text(), after) << before;
    }
}

TEST_F(Widgets, APictureLooksTheSameOnceItIsKeptInItsSize) {
    startInAWindow();
    canvas = Scene::create("canvas");
    canvas->add<Canvas>();
    place(R"({"rect": {}, "Image": {"sprite": "basic/egg", "colour": "#ffcc88"}})")->rect()->setSize({700, 900});
    std::string shots[2];
    for (std::string& shot : shots) {
        Window::shoot(Paths::data() + "/shot.png");
        shot = Files::read(Paths::data() + "/shot.png");
        steps(3);
    }
    EXPECT_EQ(shots[0], shots[1]);
}

TEST_F(Widgets, AFrameKeepsItsMiddleInTheSmallestWindow) {
    startInAWindow();
    Engine::resize({270, 480});
    canvas = Scene::create("canvas");
    canvas->add<Canvas>();
    place(R"({"rect": {"size": [800, 800]}, "Image": {"sprite": "basic/pill"}})");
    Window::shoot(Paths::data() + "/shot.png");
    Texture shot(1, 1);
    shot.load(Files::map(Paths::data() + "/shot.png"));
    const auto pixels = shot.pixels();
    const auto* middle = static_cast<const Uint8*>(pixels->pixels) + 240 * pixels->pitch + 135 * 4;
    EXPECT_GT(middle[0], 50);  // the window itself is darker
}

TEST_F(Widgets, WhateverChangesOnAStillScreenIsDrawn) {
    startInAWindow();
    canvas = Scene::create("canvas");
    canvas->add<Canvas>();
    const auto under =
        place(R"({"rect": {"size": [400, 400]}, "Image": {"sprite": "basic/disc", "colour": "#ffcc88"}})");
    const auto over = place(R"({"rect": {"size": [300, 300]}, "Mask": {}, "RawImage": {}, "children": [
        {"rect": {"size": [500, 90]}, "Text": {"text": "Egg"}}]})");
    const auto text = child(over, 0)->get<Text>();
    const auto picture = std::make_shared<Texture>(100, 100);
    over->get<RawImage>()->setTexture(picture);
    const auto grey = std::make_shared<Material>("grey");
    grey->set("grey", 1.0f);
    const auto image = under->get<Image>();
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"place",
         [&] {
             under->rect()->setAt({4, 0});
         }},
        {"turn",
         [&] {
             under->setLocalAngles({0, 0, 1});
         }},
        {"colour",
         [&] {
             image->setColour({1, 0.8f, 0.5f});
         }},
        {"sprite", [&] { image->setSprite(Sprite::named("basic/egg")); }},
        {"grey", [&] { image->setMaterial(grey); }},
        {"text", [&] { text->setText("Egh"); }},
        {"mask",
         [&] {
             over->rect()->setSize({290, 300});
         }},
        {"pixels", [&] { picture->load(Files::read(Paths::content() + "/images/icon.png")); }},
        {"order", [&] { under->setChildIndex(1); }},
        {"gone", [&] { under->setActive(false); }},
    };
    SDL_Window* window = nullptr;
    for (Uint32 id = 1; !window; ++id) window = SDL_GetWindowFromID(id);
    const auto seen = [&] {
        const SDL_Surface& pixels = *SDL_GetWindowSurface(window);
        return std::string(static_cast<const char*>(pixels.pixels), static_cast<std::size_t>(pixels.h * pixels.pitch));
    };
    for (const auto& [what, change] : changes) {
        steps(4);
        const std::string before = seen();
        change();
        steps(1);
        const std::string after = seen();
        EXPECT_TRUE(before != after) << what;
        Window::shoot(Paths::data() + "/shot.png");  // always draws
        EXPECT_TRUE(after == seen()) << what;
    }
}

TEST_F(Widgets, PicturesCanBeMirrored) {
    SDL_Surface* drawn = SDL_CreateRGBSurfaceWithFormat(0, 600, 400, 32, SDL_PIXELFORMAT_RGBA32);
    const SDL_Rect left{0, 0, 300, 400}, right{300, 0, 300, 400};
    SDL_FillRect(drawn, &left, SDL_MapRGB(drawn->format, 255, 0, 0));
    SDL_FillRect(drawn, &right, SDL_MapRGB(drawn->format, 0, 0, 255));
    const auto texture = std::make_shared<Texture>(drawn);
    for (const char* scale : {"[1, 1]", "[-1, 1]", "[-1, -1]"}) {
        const auto image =
            place(std::string(R"({"rect": {"anchor": "fill"}, "RawImage": {}, "scale": )") + scale + "}");
        image->get<RawImage>()->setTexture(texture);
        const std::string file = Paths::data() + "/mirrored.png";
        Window::shoot(file);
        SDL_Surface* loaded = IMG_Load(file.c_str());
        SDL_Surface* shot = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
        SDL_FreeSurface(loaded);
        const bool mirrored = scale[1] == '-';
        for (int y = 10; y < shot->h; y += 100)
            for (const int x : {10, shot->w / 4, shot->w * 3 / 4, shot->w - 10}) {
                const auto* pixel = static_cast<const Uint8*>(shot->pixels) + y * shot->pitch + x * 4;
                const bool red = (x < shot->w / 2) != mirrored;
                EXPECT_EQ(pixel[0], red ? 255 : 0) << scale << " at " << x << ", " << y;
                EXPECT_EQ(pixel[2], red ? 0 : 255) << scale << " at " << x << ", " << y;
            }
        SDL_FreeSurface(shot);
        Scene::destroy(image);
        steps(1);
    }
}
