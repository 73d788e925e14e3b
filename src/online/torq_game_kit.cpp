/*
 * Puts saves, loads and the proof of identity at Game Center behind futures. TorqGameKit passes
 * each call to the registered IGameKit and keeps the future it gets, which lets it refuse a second
 * save or load while one runs and share one proof. The base IGameKit fails every call with the
 * error for an invalid platform. LocalGameKit does the work in memory and answers through
 * OutsideWorld.
 */
#include "online/torq_game_kit.h"

#include "core/localized_exception.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/web.h"
#include "online/outside_world.h"

namespace Kelmar {
namespace {

template <class T>
Ref<Future<T>> noGameCenter() {
    return Future<>::failure<T>(LocalizedException::invalidPlatform());
}

template <class T>
bool isRunning(const Ref<Future<T>>& operation) {
    // No operation yet counts as not running, and so does one that has failed, so a failure never
    // blocks the next try.
    return operation && !operation->isCompleted();
}

}  // namespace

IGameKit::Answer<std::optional<GameKitSavedGame>> IGameKit::save(const std::string&, const std::string&) {
    return noGameCenter<std::optional<GameKitSavedGame>>();
}
IGameKit::Answer<std::string> IGameKit::load(const std::string&) { return noGameCenter<std::string>(); }
IGameKit::Answer<VerificationData> IGameKit::generateIdentityVerificationSignature() {
    return noGameCenter<VerificationData>();
}

Ref<Future<GameKitSavedGame>> TorqGameKit::saveGame(const std::string& data, const std::string& dataName) {
    if (isRunning(save_)) return Future<>::failure<GameKitSavedGame>("TorqGameKit save game is in progress");
    // The future kept is the converted one, so the save counts as running until its result has
    // been checked. An empty result is an answer without an exception; the flatmap turns it into a
    // failure, and callers need not look for a missing save.
    return save_ = Service<IGameKit>::get()
                       .save(data, dataName)
                       ->flatmap([](const std::optional<GameKitSavedGame>& saved) -> Validation<GameKitSavedGame> {
                           if (!saved) return LocalizedException("Exception_FailedToSave");
                           return *saved;
                       });
}

Ref<Future<std::string>> TorqGameKit::loadGame(const std::string& dataName) {
    if (isRunning(load_)) return Future<>::failure<std::string>("TorqGameKit load game is in progress");
    return load_ = Service<IGameKit>::get().load(dataName);
}

Ref<Future<VerificationData>> TorqGameKit::getIdentity() {
    // A proof that is still pending or has succeeded is shared by all callers. Only a failed one
    // is asked for again, and its error is logged once per attempt, not once per caller.
    if (verification_ && !verification_->isFailure()) return verification_;
    verification_ = Service<IGameKit>::get().generateIdentityVerificationSignature();
    verification_->onFailure([](const Exception& error) { engine::Log::error(error.message()); });
    return verification_;
}

template <class Work>
auto LocalGameKit::call(const std::string& name, Work work) {
    using T = std::invoke_result_t<Work&>;
    const Promise<T> answer;
    // The work holds a bare this, so self keeps the object alive until the answer is given. The
    // checks and the work run at that time, not at the call, and whatever they throw becomes the
    // failure of the answer.
    OutsideWorld::instance()->answer([self = refTo(this), answer, name, work] {
        answer.completeWith(Validation<T>([&]() -> T {
            if (!engine::Web::reachable()) throw Error(name + ": Game Center can't be reached");
            if (OutsideWorld::instance()->takeFailure(name) != 0) throw Error(name + " has failed");
            return work();
        }));
    });
    return answer.future();
}

IGameKit::Answer<std::optional<GameKitSavedGame>> LocalGameKit::save(const std::string& data, const std::string& name) {
    return call("SaveGame", [this, data, name] {
        // A save under the same name replaces the earlier one. Since this runs inside call, a save
        // that is made to fail leaves the old data as it was.
        saves_[name] = data;
        // By the device's clock, not by SynchronizedTime.
        const double now = (WallClock::now() - DateTime::fromUnixSeconds(0)).totalSeconds();
        return std::optional(GameKitSavedGame{engine::Device::current().model, name, now});
    });
}

IGameKit::Answer<std::string> LocalGameKit::load(const std::string& name) {
    return call("LoadGame", [this, name] {
        const std::string* data = saves_.find(name);
        // Told by the pointer, so a save with empty data still loads.
        if (!data) throw Error("There is no such saved game");
        return *data;
    });
}

IGameKit::Answer<VerificationData> LocalGameKit::generateIdentityVerificationSignature() {
    return call("GenerateIdentityVerificationSignature", [] {
        return VerificationData{"https://localhost/key", "signature", "salt", 1};
    });
}

}  // namespace Kelmar
