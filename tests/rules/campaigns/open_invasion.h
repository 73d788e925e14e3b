/*
 * Lets tests play the invasion against a backend kept in a folder. InvasionBackend writes tables
 * and events there as title data, and OpenInvasion installs a FolderBackend on the same folder,
 * logs in and then fetches the controller. An event announced by a test reaches the controller at
 * the next refresh. From then on tests send dragons, move the clock and read regions, wave and
 * tokens through the helpers.
 */
#pragma once

#include <numeric>

#include "engine/preferences.h"
#include "online/folder_backend.h"
#include "rules/campaigns/invasion_controller.h"
#include "tests/rules/items/owned_things.h"

namespace Kelmar {

// A backend that tells of invasions. Each region has ten eggs of 100 hit points, a heavy one twice as many. It pays 5
// tokens, a heavy one 20.
class InvasionBackend {
public:
    explicit InvasionBackend(std::string folder) : folder_(std::move(folder)) {
        std::vector<InvasionMultiplierInfo> waves(4);
        // Each element finds its own index from its distance to the start of the vector, here 0 to
        // 3.
        for (auto& wave : waves)
            wave = {static_cast<int>(&wave - waves.data()), 1,  1, "Currency(InvasionToken,5)", 2.05f, 1,
                    "Currency(InvasionToken,20)",           "2"};
        std::vector<InvasionRegionInfo> regions(25);
        for (auto& region : regions)
            region = {static_cast<int>(&region - regions.data()), LocalizationKey("ExpeditionUI_Common"), 10, 100, 3};
        announce("InvasionMultiplierInfo", waves);
        announce("InvasionRegionInfo", regions);
    }
    // An event in so many regions, from number 5 on, that begins after some hours and lasts ten.
    void announceEvent(int index, int count, double hours = 0) const {
        std::vector<int> regions(static_cast<std::size_t>(count));
        // A count of 3 gives regions 5, 6 and 7. The table ends at region 24, so a count above 20
        // would name regions it doesn't have.
        std::iota(regions.begin(), regions.end(), 5);
        // The event carries its times as whole milliseconds since the Unix epoch.
        const auto milliseconds = [](DateTime time) {
            return static_cast<std::int64_t>((time - DateTime::fromUnixSeconds(0)).totalMilliseconds());
        };
        const DateTime start = WallClock::now() + TimeSpan::fromHours(hours);
        announce("WeeklyInvasionDetail",
                 InvasionProtocol::GetInvasionResponse{regions, milliseconds(start),
                                                       milliseconds(start + TimeSpan::fromHours(10)), index});
    }

private:
    // Opens the folder, sets one key and saves, so the tables written by the constructor are still
    // there when an event is announced.
    template <class T>
    void announce(const std::string& key, const T& value) const {
        BackendFolder backend(folder_);
        backend.titleData["Development_" + key] = JsonUtil::serialize(value);
        backend.save();
    }

    const std::string folder_;
};

// The invasion as if it were open to players.
class OpenInvasion : public OwnedThings {
protected:
    // The order matters: instance() throws while the invasion is closed, and the login needs the
    // folder and the installed backend.
    OpenInvasion() {
        InvasionController::isOpen = true;
        engine::Settings::set("backend.folder", folder);
        Service<IBackend>::install(std::make_shared<FolderBackend>());
        finished(PlayFabController::instance()->initLogin());
        invasion = InvasionController::instance();
    }
    // The flag is static and would otherwise stay open for the tests that follow.
    ~OpenInvasion() override { InvasionController::isOpen = false; }

    void announceEvent(int index, int count, double hours = 0) const { backend.announceEvent(index, count, hours); }

    // Runs the engine until the future is done. A failure is thrown again, so a test can expect it
    // like an ordinary exception.
    template <class T>
    static T finished(const Ref<Future<T>>& future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }));
        if (future->isFailure()) future->exception().rethrow();
        return future->value();
    }
    bool refresh() const { return finished(invasion->refreshInvasionData()); }
    const RegionRecord& region(int index) const { return *invasion->regionRecordMap->at(index); }
    int wave() const { return invasion->invasionRecordSeq->content()->score; }
    BigInt tokens() const { return balance(CurrencyType::InvasionToken); }
    // Sends a new dragon there, who does 2.5 damage a second.
    void send(int index) const { invasion->regionSelectTower(index, {inventory->dragonMap->at(dragon("ember"))}); }

    // Declared before backend, whose constructor writes into this folder. Both are ready before
    // the constructor's body logs in.
    const std::string folder = engine::Paths::data() + "/cloud";
    const InvasionBackend backend{folder};
    Ref<InvasionController> invasion;
};

}  // namespace Kelmar
