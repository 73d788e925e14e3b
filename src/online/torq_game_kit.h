#pragma once

#include <optional>

#include "core/ordered_map.h"
#include "core/process_wide.h"
#include "core/service.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

struct GameKitSavedGame {
    std::string deviceName, name;
    double modificationDate = 0;  // in seconds since 1970
};
// Proves to others who plays.
struct VerificationData {
    std::string publicKeyURL, signature, salt;
    std::uint64_t timestamp = 0;
};

// The part of Game Center that lies in the device. Whoever implements it answers each call once, on the main thread, in
// a later frame. Most devices have none: every call fails.
class IGameKit : public Object {
public:
    template <class T>
    using Answer = Ref<Future<T>>;

    // None when it could not be saved.
    virtual Answer<std::optional<GameKitSavedGame>> save(const std::string& data, const std::string& name);
    virtual Answer<std::string> load(const std::string& name);
    virtual Answer<VerificationData> generateIdentityVerificationSignature();
};

// Saves at Game Center, and the proof of who plays there. One save and one load run at a time; the proof is made once.
class TorqGameKit final : public Object {
public:
    static const Ref<TorqGameKit>& instance() { return singleton<TorqGameKit>(); }

    Ref<Future<GameKitSavedGame>> saveGame(const std::string& data, const std::string& dataName);
    Ref<Future<std::string>> loadGame(const std::string& dataName);
    Ref<Future<VerificationData>> getIdentity();

private:
    Ref<Future<GameKitSavedGame>> save_;
    Ref<Future<std::string>> load_;
    Ref<Future<VerificationData>> verification_;
};

// Stands in for such a device: it keeps what is saved for as long as the program runs.
class LocalGameKit final : public IGameKit {
public:
    Answer<std::optional<GameKitSavedGame>> save(const std::string& data, const std::string& name) override;
    Answer<std::string> load(const std::string& name) override;
    Answer<VerificationData> generateIdentityVerificationSignature() override;

private:
    template <class Work>
    auto call(const std::string& name, Work work);

    OrderedMap<std::string, std::string> saves_;
};

}  // namespace Kelmar
