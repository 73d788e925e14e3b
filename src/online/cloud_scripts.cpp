/*
 * Runs the game's scripts on a folder that the caller has opened: `execute` finds the function in
 * a table by its name, parses the call's parameter as JSON and hands both on in a `Run`, with the
 * caller's account and the time. The functions change the folder in memory and leave saving to
 * whoever opened it. What they return becomes the envelope's `result`, a `Refusal` becomes its
 * `errorCode`, and after any other standard exception there is no envelope, just the error's text.
 */
#include "online/cloud_scripts.h"

#include <boost/json/serialize.hpp>

#include "core/random.h"
#include "host/json_util.h"

namespace Kelmar {
namespace {

using boost::json::object;
using boost::json::value;

struct Refusal : Error {
    Refusal(int code, const std::string& message) : Error(message), code(code) {}
    int code;
};

// Holds references, one of them to a local of `execute`, so a script mustn't keep it beyond its
// own call.
struct Run {
    BackendFolder& folder;
    BackendAccount& caller;
    const value& parameter;
    DateTime now;
};

// The game gives up for good at the first two, and tries again after the third.
constexpr int alreadyReferred = 1002, noReferrer = 1003, unexpected = 9999;

// The caller has come through somebody's invitation, who hears of it by a longer list of friends.
value redeemReferral(const Run& run) {
    const std::string code = JsonUtil::getString(run.parameter, "referralCode", "");
    if (code.empty()) throw Refusal(unexpected, "There is no code");
    if (run.caller.ReadOnlyData.contains("ReferredBy")) throw Refusal(alreadyReferred, "This player has been invited");
    // The code is simply the inviting player's `PlayFabId`. All checks come before the first
    // change, because a refusal still returns normally from `execute` and the folder is saved
    // after it.
    BackendAccount* referrer = run.folder.findAccount(code);
    if (!referrer || referrer == &run.caller) throw Refusal(noReferrer, "Nobody else has this code");
    std::vector<std::string> friends;
    std::string& list = referrer->ReadOnlyData["Referrals"];
    // `[]` has just made an empty text if nobody was invited before, and that isn't JSON to be
    // read.
    if (!list.empty()) friends = JsonUtil::deserialize<std::vector<std::string>>(list);
    friends.push_back(run.caller.PlayFabId);
    list = JsonUtil::serialize(friends);
    run.caller.ReadOnlyData["ReferredBy"] = code;
    return value(code);
}

// Only a better wave counts. It stands in the upper bits of the leaderboard's value.
value submitInvasionScore(const Run& run) {
    constexpr int waveBits = 23;
    const std::string name = JsonUtil::getString(run.parameter, "StatisticName", "");
    const int wave = JsonUtil::getInt(run.parameter, "score", -1);
    if (name.empty() || wave < 0 || wave > 255) throw Refusal(unexpected, "There is no such score");
    int& score = run.folder.leaderboards[name][run.caller.PlayFabId];
    // Wave 12 is kept as 12 << 23 = 100663296. If wave 9 follows, the shift gives 12 back and 12
    // stays. The limit of 255 keeps the highest value, 2139095040, within a positive int, so that
    // sorting by value sorts by wave.
    const int best = std::max(wave, score >> waveBits & 255);
    score = static_cast<int>(static_cast<unsigned>(best) << waveBits);
    return object{{"score", best}};
}

// A week's event that begins now, for whoever tries it out.
value generateDevelopmentInvasion(const Run& run) {
    constexpr char key[] = "Development_WeeklyInvasionDetail";
    constexpr int regions = 11;
    std::vector<int> list;
    for (int region = 0; region < regions; ++region) list.push_back(region);
    Random("Invasion").shuffle(list);
    const std::string* last = run.folder.titleData.find(key);
    // One more than the last event's index, so 4 is followed by 5; without an event, or without an
    // index in it, it is 1.
    const int index = last ? JsonUtil::getInt(parseJson(*last), "invasionIndex", 0) + 1 : 1;
    const auto milliseconds = [](DateTime time) {
        return (time - DateTime::fromUnixSeconds(0)).ticks / (TimeSpan::ticksPerSecond / 1000);
    };
    const object event{{"list", boost::json::array(list.begin(), list.end())},
                       {"eventStartDate", milliseconds(run.now)},
                       {"eventEndDate", milliseconds(run.now + TimeSpan::fromDays(7))},
                       {"invasionIndex", index}};
    run.folder.titleData[key] = boost::json::serialize(event);
    return event;
}

constexpr std::pair<const char*, value (*)(const Run&)> scripts[] = {
    {"redeemReferral", redeemReferral},
    {"submitInvasionScore", submitInvasionScore},
    {"generateDevelopmentInvasion", generateDevelopmentInvasion}};

}  // namespace

PlayFabScriptResult CloudScripts::execute(BackendFolder& folder, BackendAccount& caller, const PlayFabScriptCall& call,
                                          DateTime now) {
    const auto script = std::ranges::find(scripts, call.functionName, [](const auto& each) { return each.first; });
    if (script == std::end(scripts))
        throw BackendError(PlayFabErrorCode::CloudScriptNotFound, "There is no script " + call.functionName);
    object envelope{{"errorCode", 0}, {"errorMessage", ""}, {"result", nullptr}};
    try {
        // Without a parameter the scripts see an empty object and fall back on their defaults.
        // Parsing stands inside the `try`, so that its exceptions too end up in the result.
        const value parameter = parseJson(call.parameter.empty() ? "{}" : call.parameter);
        envelope["result"] = script->second({folder, caller, parameter, now});
    } catch (const Refusal& refusal) {
        envelope["errorCode"] = refusal.code;
        envelope["errorMessage"] = refusal.message();
    } catch (const std::exception& error) {
        return {"", error.what(), call.functionName};
    }
    return {boost::json::serialize(envelope), {}, {}};
}

}  // namespace Kelmar
