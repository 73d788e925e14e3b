/*
 * Checks how list binders turn a sequence of models into rows below a scene object and keep both
 * in step. The fixture holds the sequence; a test wraps it in a model, shows it, then inserts,
 * removes or replaces elements and reads the rows' texts through rows(), which runs a frame first.
 * Beyond plain lists it covers rows given back to a shared pool, lists that are hidden or
 * destroyed, lists that grow with scrolling, several templates in one list, and children that are
 * fixed in number.
 */
#include "ui/list_binders.h"
#include "tests/ui/screen.h"
#include "ui/display_elements.h"

namespace {

// Eggs in a list below an object that has two children of its own.
class Lists : public Screen {
protected:
    // The two children of its own come first, so unless a binder starts in front, the row of
    // element i is child i + 2. The binder is a piece of JSON without outer braces.
    engine::Link<engine::SceneObject> showEggs(const Element& model, const std::string& binder) {
        return show(model, R"({"rect": {}, "children": [{"name": "one"}, {"name": "two"}], )" + binder + "}");
    }
    void add(int index, const std::string& name) {
        auto made = std::make_shared<TextElement>();
        made->setText(name);
        eggs->insert(index, made);
    }
    // What a player reads, in order.
    static std::string rows(engine::SceneObject& list) {
        // Lets a frame pass, so that what has changed since the last one is settled before the
        // texts are read.
        steps(1);
        std::string all;
        for (const auto& text : list.getAllInChildren<engine::Text>()) all += text->text();
        return all;
    }
    static constexpr char binder[] = R"("WidgetListBinder": {"subUITemplate": "Common/row", "releaseOnDisable": true})";
    Ref<MutableSeq<Ref<TextElement>>> eggs = std::make_shared<MutableSeq<Ref<TextElement>>>();
};

}  // namespace

TEST_F(Lists, RowsFollowTheModelsOneByOne) {
    for (const char* name : {"a", "b", "c"}) add(eggs->count(), name);
    UISequence<TextElement> model;
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    const auto list = showEggs(model, binder);
    EXPECT_EQ(rows(*list), "abc");
    EXPECT_EQ(list->children().at(2)->getInChildren<engine::Text>()->text(), "a");
    // Element 1 is child 3. The link stands for this very object, so comparing it after x has come
    // and gone tells a row that was kept from one that was built again.
    const engine::Link<engine::SceneObject> b = list->children().at(3);
    add(1, "x");
    EXPECT_EQ(rows(*list), "axbc");
    eggs->at(0)->setText("A");
    eggs->removeAt(1);
    EXPECT_EQ(rows(*list), "Abc");
    EXPECT_EQ(b, engine::Link<engine::SceneObject>(list->children().at(3)));  // it has not moved
    const auto fewer = std::make_shared<MutableSeq<Ref<TextElement>>>();
    // The first element is now A and x is gone, which makes index 2 the c.
    fewer->add(eggs->at(2));
    model.setSequence(Ref<Seq<Ref<TextElement>>>(fewer));
    EXPECT_EQ(rows(*list), "c");
    // An empty value in place of the list takes all rows away.
    model.write("list", Value());
    EXPECT_EQ(rows(*list), "");
}

TEST_F(Lists, ARowThatCannotBeShownTakesNothingFromTheOthers) {
    for (const char* name : {"a", "b", "c"}) add(eggs->count(), name);
    // A number is the wrong kind of value for a sprite's name. The row must still show its text,
    // and the rows after it must still be made.
    eggs->at(1)->write("spriteName", 5);
    UISequence<TextElement> model;
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    const auto list = showEggs(model, binder);
    EXPECT_EQ(rows(*list), "abc");
    add(3, "d");
    EXPECT_EQ(rows(*list), "abcd");
}

TEST_F(Lists, GrowOnAScrollViewWithoutAViewportOfItsOwn) {
    for (int i = 0; i < 9; ++i) add(i, std::to_string(i));
    AutoExpandingUISequence<TextElement> model;
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    // The scroll view names no viewport, so its own height of 200 decides that two cells of 100
    // fit.
    const auto view = show(model, R"({"rect": {"size": [100, 200]}, "ScrollView": {"content": "list"}, "children": [
        {"name": "list", "rect": {"size": [100, 100]}, "Grid": {"cell": [100, 100], "columns": 1},
         "WidgetScrollCallbackBinder": {}, "WidgetListBinder": {"subUITemplate": "Common/row"}}]})");
    steps(2);
    EXPECT_EQ(rows(*view), "0123");  // two views of two
}

TEST_F(Lists, WhoeverJumpsToTheEndComesToTheLastRow) {
    for (int i = 0; i < 90; ++i) add(i, "x");
    AutoExpandingUISequence<TextElement> model;
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    const auto view = show(model, R"({"rect": {"size": [100, 200]}, "ScrollView": {"content": "list"}, "children": [
        {"name": "list", "rect": {"anchor": "fill top", "size": [0, 100]},
         "Grid": {"cell": [100, 100], "columns": 1, "fit": true},
         "WidgetScrollCallbackBinder": {}, "WidgetListBinder": {"subUITemplate": "Common/row"}},
        {"name": "bar", "rect": {"anchor": "fill"}, "ScrollBar": {"handle": "handle"},
         "children": [{"name": "handle", "rect": {"anchor": "fill"}}]}]})");
    // A jump reaches only the end of the rows made so far, and then more are made. A hundred jumps
    // are enough for 90 rows even if each adds just one.
    for (int jump = 0; jump < 100; ++jump) {
        view->get<engine::ScrollView>()->setPosition({0, 0});
        steps(2);
    }
    EXPECT_EQ(model.count(), 90);
}

TEST_F(Lists, AViewThatGrowsKeepsTheRowsThatShow) {
    for (int i = 0; i < 9; ++i) add(i, std::to_string(i));
    AutoExpandingUISequence<TextElement> model;
    int made = 0;
    // Counts how often an element is turned into a row's model.
    model.setSequence(eggs, [&made](const Ref<TextElement>& egg) {
        ++made;
        return egg;
    });
    // Setting the sequence makes nothing yet; rows are made when the scroll callback asks for
    // them.
    EXPECT_EQ(made, 0);
    // Takes the place of the scroll view and reports how many rows fit. The model holds twice that
    // number: 4 at first, fewer while only 1 fits, then 4 again. The first two are kept all along,
    // the other two are given up and made anew, so 4 + 2 = 6.
    for (const int fitting : {2, 1, 1, 2})
        model.read<OnElementCallback>(BinderProperty::scrollGetItemCountCallbackProperty)({}, {fitting});
    EXPECT_EQ(model.count(), 4);
    EXPECT_EQ(made, 6);  // the last two twice
}

TEST_F(Lists, HiddenListsWaitAndGiveTheirRowsAway) {
    UISequence<TextElement> model;
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    const auto list = showEggs(model, binder);
    add(0, "a");
    list->setActive(false);
    // Switching off and on again before a frame has passed must cost no row: the two own children
    // and the row of a make 3.
    list->setActive(true);
    EXPECT_EQ(list->children().size(), 3u);  // within one frame nothing is given away
    list->setActive(false);
    steps(2);
    EXPECT_EQ(list->children().size(), 2u);
    // Added while the list is hidden; it appears when the list is shown again.
    add(1, "b");
    list->setActive(true);
    EXPECT_EQ(rows(*list), "ab");
}

TEST_F(Lists, AListMayShrinkWhileItsPanelIsClosed) {
    for (const char* name : {"a", "b", "c"}) add(eggs->count(), name);
    UISequence<TextElement> model;
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    // Without releaseOnDisable the hidden list keeps its three rows, and they are out of date when
    // it opens.
    const auto list = showEggs(model, R"("WidgetListBinder": {"subUITemplate": "Common/row"})");
    list->setActive(false);
    const auto others =
        std::make_shared<MutableSeq<Ref<TextElement>>>(std::vector{eggs->at(2), eggs->at(1), eggs->at(0)});
    model.setSequence(Ref<Seq<Ref<TextElement>>>(others));
    // The sequence is replaced by c, b, a and then loses its middle, all while nobody watches.
    // Opening has to catch up with both at once.
    others->removeAt(1);
    list->setActive(true);
    EXPECT_EQ(rows(*list), "ca");
    // Shows that after catching up the indexes of rows and models agree again: removing the first
    // takes c, not a.
    others->removeAt(0);
    EXPECT_EQ(rows(*list), "a");
}

TEST_F(Lists, ListsOfOneTemplateShareItsPool) {
    UISequence<TextElement> model;
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    add(0, "a");
    const auto first = showEggs(model, binder), second = showEggs(model, binder);
    const engine::Link<engine::SceneObject> row = first->children().at(2);
    // An empty list makes the first object give its row to the pool.
    first->get<TorqScope>()->setProperty("list", Ref<RowList>(std::make_shared<MutableSeq<Ref<PropertySource>>>()));
    add(1, "b");
    // The second object needed a row for b and took the one that the first had given back.
    EXPECT_EQ(row, engine::Link<engine::SceneObject>(second->children().at(3)));
    // Returns the row to the pool, so that it belongs to neither list when they are destroyed. The
    // pool lives as long as one list uses the template, and the row goes with the last of them.
    eggs->removeAt(1);
    engine::Scene::destroy(first);
    EXPECT_TRUE(row);
    engine::Scene::destroy(second);
    steps(1);
    EXPECT_FALSE(row);
}

// Such as one in a row that has just been claimed.
TEST_F(Lists, ADestroyedListHearsNoMore) {
    UISequence<TextElement> model;
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    for (const char* name : {"a", "b"}) add(eggs->count(), name);
    engine::Scene::destroy(showEggs(model, binder));
    // Model and sequence are still alive and no frame has passed since the list was destroyed, so
    // this change must no longer find it listening.
    EXPECT_NO_THROW(eggs->update(0, eggs->at(1)));
}

TEST_F(Lists, WithoutATemplateNothingIsShown) {
    UISequence<TextElement> model;
    add(0, "a");
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    // Only the two children of its own are there; the missing template is logged and not thrown.
    EXPECT_EQ(showEggs(model, R"("WidgetListBinder": {})")->children().size(), 2u);
    EXPECT_TRUE(engine::Log::contains("A list without a template"));
}

TEST_F(Lists, RowsMayHaveSeveralLooks) {
    // Chooses the template for each element by the last part of its path: "row" stands for
    // Common/row.
    UIKeyedSequence<TextElement> model([](const Ref<TextElement>& egg) {
        return egg->read<std::string>("text") == "b" ? std::string("row") : std::string("white_label");
    });
    for (const char* name : {"a", "b"}) add(eggs->count(), name);
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    const auto list = showEggs(
        model,
        R"("WidgetKeyedListBinder": {"subUITemplates": ["Common/row", "Common/white_label"], "startInFront": true})");
    ASSERT_EQ(list->children().size(), 4u);
    // With startInFront the rows come before the object's own children, so they begin at child 0
    // instead of 2.
    EXPECT_EQ(list->children().at(0)->name(), "white_label");
    EXPECT_EQ(list->children().at(1)->name(), "row");
}

TEST_F(Lists, FixedChildrenShowAsManyRowsAsTheyAre) {
    UISequence<TextElement> model;
    for (const char* name : {"a", "b", "c"}) add(eggs->count(), name);
    model.setSequence(Ref<Seq<Ref<TextElement>>>(eggs));
    // Each child has a scope of its own, so {text} can mean another model in each of them.
    const std::string child = R"({"rect": {}, "TorqScope": {}, "Text": {"text": "{text}"}, "WidgetTextBinder": {}})";
    const auto list =
        show(model, R"({"rect": {}, "WidgetStaticListBinder": {}, "children": [)" + child + "," + child + "]}");
    steps(1);
    EXPECT_EQ(rows(*list), "ab");
    // The third model, at index 2, finds no child. That is logged, and the first two are shown all
    // the same.
    EXPECT_TRUE(engine::Log::contains("List Overflow - ChildCount: 2 ActivateIndex: 2"));
    eggs->removeAt(0);
    EXPECT_EQ(rows(*list), "bc");
    // One model is left for two children, and the second child must show nothing of what it held
    // before.
    eggs->removeAt(0);
    EXPECT_EQ(rows(*list), "c");
}
