#pragma once

#include <string>

#include "core/date_time.h"
#include "core/service.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

enum class SavedGameStatus { Success, TimeoutError, InternalError, AuthenticationError, BadInputError };
BOOST_DESCRIBE_ENUM(SavedGameStatus, Success, TimeoutError, InternalError, AuthenticationError, BadInputError)

struct SavedGameError : Error {
    explicit SavedGameError(SavedGameStatus status) : Error(toText(status)), status(status) {}
    SavedGameStatus status;
};

// The saves that a gaming platform keeps for whoever is signed in there. Until there is one, nobody is.
class ISavedGames : public Object {
public:
    struct SavedGame {
        std::string name, description;
        TimeSpan totalTimePlayed;
    };
    template <class T>
    using Answer = Ref<Future<T>>;

    virtual bool isActive() const { return false; }
    virtual bool isAuthenticated() const { return false; }
    virtual Answer<bool> authenticate() { return Future<>::success(false); }
    virtual void signOut() {}
    // Of two versions the one that was played longer.
    virtual Answer<SavedGame> open(const std::string& /*name*/) { return nobody<SavedGame>(); }
    virtual Answer<bool> commit(const SavedGame&, const std::string& /*data*/) { return nobody<bool>(); }
    virtual Answer<std::string> read(const SavedGame&) { return nobody<std::string>(); }

private:
    template <class T>
    static Answer<T> nobody() {
        return Future<>::failure<T>(SavedGameError(SavedGameStatus::AuthenticationError));
    }
};

}  // namespace Kelmar
