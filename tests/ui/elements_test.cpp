/*
 * Checks the models themselves: how parts publish their values in the property map of a whole and
 * withdraw them, how states, bars and pages follow their own rules, and how the shared
 * UIController stacks popups and loads panels. Published values are read back by dotted keys such
 * as price.text. Popups enter the controller's stack through showPanel and leave it through
 * hidePanel, back or forceCleanUpPopups. Several tests change or end a model from inside one of
 * its own callbacks, where the order of steps and the lifetime of the objects matter.
 */
#include "engine/files.h"
#include "engine/web.h"
#include "host/assets/resource_loader.h"
#include "tests/ui/screen.h"
#include "ui/bars.h"
#include "ui/panel_elements.h"
#include "ui/state_control.h"
#include "ui/ui_controller.h"

namespace {

// Notes its cleaning up by adding its name to a string of the test, so the order of the names is
// the order of the calls. It keeps a reference, and the string has to outlive the popup.
struct Popup : PopupPanelElement {
    explicit Popup(std::string name, std::string& closed) : name(std::move(name)), closed(closed) {}
    void cleanUp() override { closed += name; }
    std::string name;
    std::string& closed;
};

}  // namespace

TEST_F(Screen, ElementsStartVisibleAndPanelsHidden) {
    EXPECT_TRUE(UIElement().enabled());
    EXPECT_FALSE(UIPanelElement().enabled());
    EXPECT_FALSE(AnimatedUIPanelElement().enabled());
}

TEST_F(Screen, APartIsPublishedUnderItsNameForAsLongAsItIsAttached) {
    UIElement shop;
    TextElement price;
    price.setText("12");
    // The values that price already has appear at once behind the prefix, and later changes follow
    // them. What comes back is the procedure that takes them away again.
    const auto detach = shop.attach(price, "price");
    EXPECT_EQ(shop.read<std::string>("price.text"), "12");
    price.setText("15");
    EXPECT_EQ(shop.read<std::string>("price.text"), "15");
    EXPECT_TRUE(shop.map()->containsKey("price.enable"));
    detach();
    EXPECT_FALSE(shop.map()->containsKey("price.text"));
    // Detaching must also end the listening, or this change would bring the key back.
    price.setText("20");
    EXPECT_FALSE(shop.map()->containsKey("price.text"));
}

TEST_F(Screen, AModelIsCopiedWithoutItsTies) {
    const auto copy = std::make_shared<PropertyMap>();
    TextElement price;
    {
        UIElement shop;
        shop.attach(price, "price");
        shop.write("_region", std::string("north"));
        // Copies the values as they are now, but not the listening that joins price to the shop.
        // The shop ends with this block, and a listener left in price would then reach into an
        // object that has gone.
        embedMap(copy, *shop.map(), "shop");
    }
    price.setText("20");  // the shop has gone, and nothing of it listens
    // There is no shop.price.text, because price got its text only after the copy was made.
    EXPECT_EQ(copy->getKeys(), (std::vector<std::string>{"shop.enable", "shop.price.enable", "shop._region"}));
}

TEST_F(Screen, RowsMayBePublishedBelowAName) {
    const auto map = std::make_shared<PropertyMap>();
    const auto rows = std::make_shared<MutableSeq<Ref<TextElement>>>();
    attachSeq(map, "rows", Ref<Seq<Ref<TextElement>>>(rows), "shop");
    // Added after the list was attached and counted all the same: what the map publishes follows
    // the sequence.
    rows->add(make<TextElement>());
    EXPECT_EQ(map->at("shop.rows").get<Ref<RowList>>()->count(), 1);
}

TEST_F(Screen, DetachingAfterTheWholeHasGoneDoesNothing) {
    TextElement price;
    Procedure<> detach;
    {
        UIElement shop;
        // The procedure outlives the shop, so it has to notice that the map it would clear has
        // gone. The changes of price before and after it must not reach that map either.
        detach = shop.attach(price, "price");
    }
    price.setText("20");
    detach();
    price.setText("25");
}

TEST_F(Screen, EverybodyHearsTheStateThatWasSetThen) {
    StateControl<ActiveInactiveState> light;
    std::string heard;
    const auto correcting = light.onChangeStateEvent.register_([&](ActiveInactiveState state) {
        // Changes the state while inactive is still being announced. This listener is registered
        // first, so the inner change begins before the other one has heard anything.
        if (state == ActiveInactiveState::inactive) light.setCurrentState(ActiveInactiveState::active);
    });
    const auto noting = light.onChangeStateEvent.register_([&](ActiveInactiveState state) { heard += toText(state); });
    light.setCurrentState(ActiveInactiveState::inactive);
    // Each announcement carries its own state, in the order of setting. Reading the current state
    // when called would give active for both.
    EXPECT_EQ(heard, "inactiveactive");
}

TEST_F(Screen, AListenerMayAttachAndChangePartsWhileOneIsBeingPublished) {
    UIElement shop;
    TextElement price, title;
    price.setText("12");
    title.setText("Eggs");
    bool attached = false;
    const auto listening = shop.map()->onAdded().register_([&](const std::string&, const Value&) {
        // Attaching below adds keys and so calls this listener again; the flag lets it act on the
        // first key alone.
        if (std::exchange(attached, true)) return;
        shop.attach(title, "title");
        price.setText("15");
    });
    shop.attach(price, "price");
    // The listener wrote 15 while price was still being published, and a 12 that was taken before
    // that must not overwrite it.
    EXPECT_EQ(shop.read<std::string>("price.text"), "15");
    EXPECT_EQ(shop.read<std::string>("title.text"), "Eggs");
    EXPECT_TRUE(shop.read<bool>("price.enable") && shop.read<bool>("title.enable"));
}

TEST_F(Screen, ClosedPopupsLeaveTheStackWhereverTheyWere) {
    std::string closed;
    Popup a("a", closed), b("b", closed), c("c", closed);
    // Showing b twice leaves it in the stack once, so a single hidePanel is enough to remove it
    // from the middle.
    for (auto* popup : {&a, &b, &b, &c}) popup->showPanel();
    b.hidePanel();
    const auto& ui = UIController::instance();
    EXPECT_EQ(ui->popupUIStack, (std::vector<PopupPanelElement*>{&a, &c}));
    ui->forceCleanUpPopups();
    // Cleaned from the top down, c before a; b had left the stack already and is not touched.
    EXPECT_EQ(closed, "ca");
    EXPECT_TRUE(ui->popupUIStack.empty());
}

TEST_F(Screen, WhoHearsThatAPopupClosesMayOpenItAgain) {
    std::string closed;
    Popup gift("gift", closed);
    int times = 2;
    gift.onEnable = [&](bool open) {
        // Runs while the popup is being closed. The first time times falls from 2 to 1 and the
        // popup opens again; the second time it reaches 0 and the popup stays shut.
        if (!open && --times > 0) gift.showPanel();
    };
    const auto& ui = UIController::instance();
    gift.showPanel();
    EXPECT_TRUE(ui->back());
    EXPECT_TRUE(gift.enabled());
    EXPECT_EQ(closed, "");  // what it shows now is new
    EXPECT_TRUE(ui->back());
    EXPECT_FALSE(gift.enabled());
    EXPECT_EQ(closed, "gift");
    // With nothing left to close, back() says so by returning false.
    EXPECT_FALSE(ui->back());
}

TEST_F(Screen, WhatOpensLastLiesInFront) {
    std::string closed;
    Popup gift("gift", closed), question("question", closed);
    const std::string panel = R"("TorqUIPanel": {}, "rect": {}, "WidgetBinder": {}})";
    for (const auto& [name, model] : {std::pair<std::string, Popup*>{"gift", &gift}, {"question", &question}}) {
        // The description is put together from pieces; its closing brace comes with the panel
        // string.
        place(R"({"name": ")" + name + "\", " + panel);
        UIController::instance()->attachUI(name, *model);
    }
    steps(2);
    const auto order = [&] {
        std::string names;
        for (const auto& child : canvas->children()) names += child->name() + " ";
        return names;
    };
    EXPECT_EQ(order(), "gift question ");
    gift.showPanel();
    // Showing a panel moves its object to the end of the canvas's children, which is the front,
    // whatever the order in which the two were attached.
    EXPECT_EQ(order(), "question gift ");
    question.showPanel();
    EXPECT_EQ(order(), "gift question ");
}

TEST_F(Screen, ABarTellsWhereAnActionWouldLead) {
    PreviewBar bar(0, 100);
    bar.setCurrent(30);
    const auto label = show(bar, R"({"Text": {"text": "{preview.current} {changePreview}"}, "WidgetTextBinder": {}})");
    // The difference is taken from the current 30, which no preview changes: 35 gives +5, 27 gives
    // -3, and an equal amount gives no text, so only the blank before it remains.
    for (const auto& [amount, shown] : {std::pair(35, "35 +5"), {30, "30 "}, {27, "27 -3"}}) {
        bar.preview(amount);
        EXPECT_EQ(textOf(label), shown);
    }
}

TEST_F(Screen, APanelMayComeFromAServer) {
    engine::Web::serve("store:", [](const engine::Web::Asked& asks) -> std::optional<std::string> {
        // The scheme "store:" has 6 characters; what follows it, slash included, is looked up
        // below the local AssetBundles folder. A file that does not exist is answered with
        // nothing.
        const std::string file = engine::Paths::streaming() + "/AssetBundles" + asks.address.substr(6);
        return engine::Files::exists(file) ? std::optional(engine::Files::read(file)) : std::nullopt;
    });
    const auto loader = make<TorqStage::ResourceLoader>();
    const auto finished = [](const auto& future) {
        // Being completed may also mean having failed, so success is asked for separately once the
        // waiting is over.
        return engine::Engine::runUntil([&] { return future->isCompleted(); }, 10) && future->isSuccess();
    };
    ASSERT_TRUE(finished(
        loader->initAndCheckAssets("store:/", "Android", true, TorqStage::DependencyOption::RECURSIVE_DEPENDENCIES)));
    const auto& controller = UIController::instance();
    EXPECT_TRUE(controller->loadBundlePanel("popup", *loader)->isFailure());  // there is no place for it yet
    // Gives the controller its root, below which the panel is hung afterwards.
    controller->loadRoot("Common/label");
    const auto panel = controller->loadBundlePanel("popup", *loader);
    ASSERT_TRUE(finished(panel));
    EXPECT_EQ(panel->value()->name(), "popup");
    EXPECT_EQ(panel->value()->parent(), controller->uiRoot());
}

TEST_F(Screen, AButtonMayEndItsOwnModel) {
    auto model = std::make_shared<ButtonElement>();
    const auto button =
        show(*model, R"({"rect": {"size": [200, 100]}, "Image": {}, "Selectable": {}, "WidgetButtonBinder": {}})");
    int clicks = 0;
    model->setLeftClick([&] {
        ++clicks;
        // Drops the test's only owner of the model from inside the model's own handler, and then
        // destroys the button whose click is still being delivered. Nothing after this may depend
        // on either of them being there.
        model.reset();
        engine::Scene::destroy(button);
    });
    click(*button);
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(model);
    EXPECT_FALSE(button);
}

TEST_F(Screen, AClickMayReplaceTheRowThatItCameFrom) {
    struct Floor : UIElement {
        explicit Floor(const std::string& text) {
            // The body runs after the members declared below have been made, so it can use upgrade
            // and name already.
            name = text;
            upgrade.setLeftClick([this] {
                rows->removeAt(0);
                rows->add(std::make_shared<Floor>("new"));
                name = "old";  // still there
            });
        }
        Part<ButtonElement> upgrade{*this, "upgrade"};
        Property<std::string> name{*this, "name"};
        Ref<MutableSeq<Ref<Floor>>> rows;
    };
    const auto rows = std::make_shared<MutableSeq<Ref<Floor>>>();
    auto floor = std::make_shared<Floor>("first");
    floor->rows = rows;
    rows->add(floor);
    const std::weak_ptr<Floor> first = floor;
    const auto button = show(*floor, R"({"rect": {"size": [200, 100]}, "Image": {}, "Selectable": {}, "children": [
        {"name": "upgrade", "TorqNamespaceScope": {}, "rect": {"anchor": "fill"}, "Image": {}, "Selectable": {}, "WidgetButtonBinder": {}}]})");
    // Leaves the list as the owner of the row. The click's removeAt(0) then lets go of it while
    // its own handler is running, and the handler still writes name afterwards.
    floor.reset();
    click(*button);
    EXPECT_EQ(rows->at(0)->name.value(), "new");
    // The click kept the row alive only until its handler was done.
    EXPECT_FALSE(first.lock());
    click(*button);  // its model has gone
    EXPECT_EQ(rows->count(), 1);
}

TEST_F(Screen, AnInventoryShowsOnePageAndKnowsWhereItEnds) {
    auto eggs = std::make_shared<MutableSeq<Ref<TextElement>>>();
    for (int i = 0; i < 5; ++i) eggs->add(std::make_shared<TextElement>());
    Inventory<TextElement> pages(eggs, 2);
    // Five eggs at two to a page make three pages, the last with a single egg.
    EXPECT_EQ(pages.read<int>("maxPage"), 3);
    EXPECT_FALSE(pages.prevPageButton.interactable() && pages.prevPageButton.enabled());
    pages.goToLastPage();
    EXPECT_EQ(pages.read<int>("page"), 3);
    EXPECT_FALSE(pages.nextPageButton.enabled());
    const auto mark = pages.findFirstContent([&](const Ref<TextElement>& egg) { return egg == eggs->at(3); });
    ASSERT_TRUE(mark);
    // Pages count from 1 but places on a page from 0: index 3 gives page 3 / 2 + 1 = 2 and place 3
    // % 2 = 1.
    EXPECT_EQ(mark->pageIdx, 2);
    EXPECT_EQ(mark->itemIdx, 1);
    // Four eggs fill two pages exactly, so the page that was open, the third, no longer exists.
    eggs->removeAt(4);
    EXPECT_EQ(pages.read<int>("maxPage"), 2);
}
