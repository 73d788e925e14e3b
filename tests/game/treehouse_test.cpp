// The tree house, with dragons who move in.

#include "game/items/treehouse_ui_panel.h"

#include "online/ad_service.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

constexpr auto ROOM = TreehouseType::increaseDamage;

// Shows nothing until it has been loaded.
struct LateAdvertisements : IAdService {
    // Gives out a future that stays unfinished until the test resolves the promise below, so the
    // test decides when the advertisement is there.
    Ref<Future<bool>> getRewardedAdLoadingProgress() override { return loading.future(); }
    Promise<bool> loading;
};

class TreehouseScreen : public OwnedThings {
protected:
    TreehouseScreen() { purse->addMoney(CurrencyType::Soft0, BigInt("1000000000000")); }

    static Ref<PropertySource> room() { return panel().map()->at("rooms.list").get<Ref<RowMap>>()->at(toText(ROOM)); }
    static TreehouseUIPanel& panel() { return *TreehouseUIPanel::instance(); }
    static void tapRoom() { room()->at("leftClickCallback").get<OnElementCallback>()({}, {}); }
    static std::string state() { return room()->at("state").get<std::string>(); }
    // Places exist whether or not somebody lives there. An empty model name marks a free one, so
    // only the others count.
    static int dragonsIn(const PropertySource& place) {
        int count = 0;
        for (const auto& model : *place.at("list").get<Ref<RowList>>())
            if (!model->at("spineModelName").get<std::string>().empty()) ++count;
        return count;
    }
    void build() {
        EXPECT_FALSE(TreehouseController::instance()->startUpgrade(ROOM).hasException());
        // A hundred hours outlast the upgrade, and the step afterwards lets the game notice that
        // it is done.
        WallClock::advance(TimeSpan::fromHours(100));
        steps(1);
    }
};

}  // namespace

TEST_F(TreehouseScreen, DragonsMoveInOnceFiveAreWaitingBelow) {
    build();
    build();
    // Four are one too few, so nobody moves in. Six more make ten, and two are then found in the
    // room. The panel is closed while they arrive and shown again to take them in.
    for (int i = 0; i < 4; ++i) dragon("ember");
    panel().showPanel();
    EXPECT_EQ(dragonsIn(*room()), 0);
    panel().hidePanel();
    for (int i = 0; i < 6; ++i) dragon("ember");
    panel().showPanel();
    EXPECT_EQ(dragonsIn(*room()), 2);
    panel().hidePanel();
}

TEST_F(TreehouseScreen, ARoomThatIsBeingBuiltWaitsForItsAdvertisement) {
    const auto ads = std::make_shared<LateAdvertisements>();
    // Installed before the room is first tapped, so that its button meets an advertisement that
    // hasn't loaded.
    Service<IAdService>::install(ads);
    tapRoom();
    EXPECT_EQ(state(), "normal");
    EXPECT_FALSE(TreehouseController::instance()->startUpgrade(ROOM).hasException());
    tapRoom();
    EXPECT_EQ(state(), "upgrading");
    const auto button = [] {
        return std::pair(room()->at("watchButton.state").get<std::string>(),
                         room()->at("watchButton.loading.enable").get<bool>());
    };
    EXPECT_EQ(button(), std::pair(std::string("inactive"), true));
    // The button follows the future by itself: it becomes active and its loading sign goes, with
    // no step or tap in between.
    ads->loading.resolve(true);
    EXPECT_EQ(button(), std::pair(std::string("active"), false));
}
