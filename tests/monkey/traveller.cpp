/*
 * Plays a person who uses a second device while this one is away, under a network that fails at
 * random. The verb calls the traveller until its time is up; a call looks at the cloud's save now
 * and then, may answer an open question about saves, or rolls the dice for one disturbance. The
 * saves are read and changed directly in the backend's folder. minutes_ holds the play time last
 * known there: leave() raises it, and lookAtTheCloud() throws when a new file falls behind it.
 */
#include "tests/monkey/traveller.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/random.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/preferences.h"
#include "engine/script.h"
#include "engine/time.h"
#include "engine/web.h"
#include "online/backend_folder.h"
#include "online/outside_world.h"
#include "rules/account/account_actions.h"
#include "rules/account/cloud_saves.h"
#include "rules/account/play_fab_controller.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_load_handler.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using enum HoardkeepState;

class Traveller final : public ISaveChoice {
public:
    // An answer may take long, and the player always wants what was played last.
    Ref<Future<ConfirmOverwriteResponse>> inquire(const StatisticDisplay&, const StatisticDisplay&) override {
        // The future is answered later, in play(). A fresh promise per question keeps the answer
        // from going to an earlier one.
        asked_ = true;
        question_ = {};
        return question_.future();
    }

    // Once a frame.
    void play() {
        lookAtTheCloud();
        if (asked_ && chance(2)) {
            // Cleared first: if the answer leads straight to another question, inquire() sets it
            // again, and that must last.
            asked_ = false;
            return question_.resolve(chance(60) ? ConfirmOverwriteResponse::Cloud : ConfirmOverwriteResponse::Cancel);
        }
        // About three calls in a hundred get past this, and each number drawn below then has a
        // tenth of them.
        if (!chance(3)) return;
        const HoardkeepState state = DevStateMachine::instance()->currentState();
        switch (random_.below(10)) {
            case 0:
            case 1:
                return leave();
            case 2:
                return engine::Engine::away(TimeSpan::fromSeconds(random_.between(1.0f, 290.0f)));
            case 3:
                return engine::Web::setReachable(chance(70));
            case 4:
                return engine::Web::setDelay(chance(50) ? 0 : random_.between(0.0f, 15.0f));
            case 5:
                return OutsideWorld::instance()->failNext(chance(50) ? 1350 : 2, "");
            case 6:
                if (state == UI_Options) AccountActions::loadFromCloud();
                return;
            case 7:
                if (state == Battle && chance(30)) AutoSaveController::instance()->saveAndRestart();
                return;
            default:
                // Relies on the order of the enum: in states before UI_IdleCashGain the screen is
                // left alone.
                if (state < UI_IdleCashGain) return;
                static constexpr HoardkeepState screens[] = {Battle, Battle, UI_Options, UI_PowerSaving};
                DevStateMachine::instance()->goToStateIfNotCurrentState(screens[random_.below(std::size(screens))]);
        }
    }

private:
    bool chance(int percent) { return static_cast<int>(random_.below(100)) < percent; }

    // The save that this device's player has there, if no upload is on its way.
    template <class Use>
    void withSave(const Use& use) {
        const BackendFolder folder(engine::Settings::get("backend.folder"));
        const auto account = std::ranges::find(folder.accounts, PlayFabController::instance()->activeClient().playFabId,
                                               &BackendAccount::PlayFabId);
        // Then use is not called, which leave() notices by its flag.
        if (account == folder.accounts.end() || !account->Uploads.empty()) return;
        if (const std::string* file = account->Files.find(PlayFabController::PlayFab_DATA_KEY))
            use(*file, folder.pathOf(*file));
    }
    static double minutesOf(const ProfileData& save) { return save.Statistics->totalActivePlayTime.totalMinutes(); }

    void lookAtTheCloud() {
        if (++frames_ % 5) return;
        withSave([this](const std::string& file, const std::string& path) {
            // Decoded once per new file name. leave() rewrites a file under its old name, so it
            // has to set minutes_ itself.
            if (file == file_) return;
            const double minutes = minutesOf(SaveLoadHandler::decodeSaveData(engine::Files::read(path)));
            // A minute of loss is allowed: after 120 minutes, 119.5 passes and becomes the new
            // mark, while 118.5 throws.
            if (minutes < minutes_ - 1)
                throw Error(fmt::format("{:.0f} minutes in the cloud were replaced by {:.0f}", minutes_, minutes));
            file_ = file;
            minutes_ = minutes;
        });
    }

    void leave() {
        const float minutes = random_.between(5.1f, 300.0f);
        bool left = false;
        withSave([&](const std::string&, const std::string& path) {
            ProfileData save = SaveLoadHandler::decodeSaveData(engine::Files::read(path));
            TimeSpan& played = save.Statistics->totalActivePlayTime;
            // Half of the absence counts as played: 60 minutes away add 30.
            played = played + TimeSpan::fromMinutes(minutes / 2);
            engine::Files::writeSafely(path, SaveLoadHandler::encodeSaveData(save));
            minutes_ = minutesOf(save);
            left = true;
        });
        // Without a save to play on with, the player does not go away at all.
        if (!left) return;
        engine::Log::info(fmt::format("Plays on elsewhere, {:.0f} minutes by now", minutes_));
        // The save is written before the absence begins, so it has already changed when the game
        // is back.
        engine::Engine::away(TimeSpan::fromMinutes(minutes));
    }

    Random random_{"traveller"};
    Promise<ConfirmOverwriteResponse> question_;
    bool asked_ = false;
    int frames_ = 0;
    std::string file_;
    double minutes_ = 0;
};

}  // namespace

void addTravelVerb() {
    engine::Script::add("travel", [](std::string_view seconds) -> engine::Script::Waiting {
        const auto traveller = std::make_shared<Traveller>();
        return [traveller, end = engine::Time::unscaled() + std::stod(std::string(seconds))] {
            Service<ISaveChoice>::install(traveller);  // the game installs its own while it starts
            traveller->play();
            return engine::Time::unscaled() >= end;
        };
    });
}

}  // namespace Kelmar::inline Hoardkeep
