/*
 * Asks the backend for the week's event and the leaderboard, and hands in the player's score. The
 * names of the board and of the title data carry the service mode in front, so each mode reads and
 * writes its own. Board entries pass through `withWave` before a caller sees them.
 */
#include "rules/campaigns/invasion_service.h"

#include "rules/flow/game_run.h"

namespace Kelmar::inline Hoardkeep {
namespace {

std::string ofThisMode(const char* name) { return toText(GameRun::instance()->serviceMode) + "_" + name; }

// The wave lies above what the backend tells apart equal waves by.
PlayFabLeaderboardEntry withWave(PlayFabLeaderboardEntry entry) {
    // Drops the lower 23 bits and keeps the next 8, so a wave lies between 0 and 255. For example,
    // 100663301 is 12 * 8388608 + 5 and gives 12.
    entry.StatValue = entry.StatValue >> 23 & 255;
    return entry;
}

}  // namespace

std::string InvasionService::leaderboardID() { return ofThisMode("InvasionLeaderBoard"); }
std::string InvasionService::invasionDetail() { return ofThisMode("WeeklyInvasionDetail"); }
std::string InvasionService::invasionMultiplierInfo() { return ofThisMode(ServerInfoKey::InvasionMultiplierInfoKey); }
std::string InvasionService::invasionRegionInfo() { return ofThisMode(ServerInfoKey::InvasionRegionInfoKey); }

Ref<Future<InvasionProtocol::GetInvasionResponse>> InvasionService::getInvasionData() {
    return ConcurrentExtension::tryMap(
        PlayFabController::instance()->getTitleData({invasionDetail()}), [](const TorqPlayFab::Texts& texts) {
            // The key is built anew when the answer arrives, so the service mode must still be the
            // one of the request, or `at` finds nothing and throws.
            return JsonUtil::deserialize<InvasionProtocol::GetInvasionResponse>(texts.at(invasionDetail()));
        });
}

Ref<Future<TorqPlayFab::Leaderboard>> InvasionService::getLeaderboardPopulations(int count) {
    return PlayFabController::instance()
        ->getLeaderboard(leaderboardID(), count)
        ->map([](TorqPlayFab::Leaderboard entries) {
            // `withWave` leaves `Position` alone but drops what separates equal waves, so the
            // order has to come from the position.
            std::ranges::stable_sort(entries, {}, &PlayFabLeaderboardEntry::Position);
            std::ranges::transform(entries, entries.begin(), withWave);
            return entries;
        });
}

Ref<Future<PlayFabLeaderboardEntry>> InvasionService::getPlayerRanking() {
    return ConcurrentExtension::tryMap(PlayFabController::instance()->getPlayerRanking(leaderboardID()),
                                       [](const TorqPlayFab::Leaderboard& own) { return withWave(own.at(0)); });
}

Ref<Future<int>> InvasionService::submitScore(int score) {
    using namespace InvasionProtocol;
    // The score goes out and comes back as a plain number, without the shift that board entries
    // need.
    return PlayFabController::instance()
        ->executeCloudScript<SubmitScoreResponse>(submitScoreFunctionName, SubmitScoreRequest{leaderboardID(), score})
        ->map([](const SubmitScoreResponse& response) { return response.score; });
}

}  // namespace Kelmar::inline Hoardkeep
