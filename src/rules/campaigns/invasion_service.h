#pragma once

#include "rules/account/play_fab_controller.h"

namespace Kelmar::inline Hoardkeep {

// The tables of the invasion, as their keys call them.
struct ServerInfoKey {
    static constexpr char InvasionMultiplierInfoKey[] = "InvasionMultiplierInfo";
    static constexpr char InvasionRegionInfoKey[] = "InvasionRegionInfo";
};

// What is said between the game and the backend about the invasion.
namespace InvasionProtocol {

struct GetInvasionResponse {
    std::vector<int> list;                              // the invaded regions, the heavy ones first
    std::int64_t eventStartDate = 0, eventEndDate = 0;  // milliseconds since 1970
    int invasionIndex = 0;                              // counts the events
};
BOOST_DESCRIBE_STRUCT(GetInvasionResponse, (), (list, eventStartDate, eventEndDate, invasionIndex))

struct SubmitScoreRequest {
    std::string StatisticName;
    int score = 0;
};
BOOST_DESCRIBE_STRUCT(SubmitScoreRequest, (), (StatisticName, score))

struct SubmitScoreResponse {
    int score = 0;
};
BOOST_DESCRIBE_STRUCT(SubmitScoreResponse, (), (score))

}  // namespace InvasionProtocol

// The invasion as the backend knows it: this week's event, and the waves that the players have reached. Makers and
// players each have their own.
struct InvasionService {
    static constexpr char submitScoreFunctionName[] = "submitInvasionScore";  // of the backend's script

    static std::string leaderboardID();
    // Keys of the title data.
    static std::string invasionDetail();
    static std::string invasionMultiplierInfo();
    static std::string invasionRegionInfo();

    static Ref<Future<InvasionProtocol::GetInvasionResponse>> getInvasionData();
    // The best players, the first one first. `StatValue` is the wave.
    static Ref<Future<TorqPlayFab::Leaderboard>> getLeaderboardPopulations(int count);
    static Ref<Future<PlayFabLeaderboardEntry>> getPlayerRanking();
    // Gives the wave that the backend holds for the player now, which is the best one.
    static Ref<Future<int>> submitScore(int score);
};

}  // namespace Kelmar::inline Hoardkeep
