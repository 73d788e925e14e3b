#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "core/ordered_map.h"

namespace Kelmar {

using namespace TorqEngine;

struct BackendAccount {
    using Texts = OrderedMap<std::string, std::string>;

    std::string PlayFabId, DisplayName;
    Texts Identities;      // what proves it, by kind; further devices by kind and id
    Texts ReadOnlyData;    // lists and records as JSON
    Texts Files, Uploads;  // the names of the account's files, with those they have in "files"

    // The key of that identity; none when it isn't the account's.
    const std::string* identity(const std::string& kind, const std::string& proof) const;
};
BOOST_DESCRIBE_STRUCT(BackendAccount, (), (PlayFabId, DisplayName, Identities, ReadOnlyData, Files, Uploads))

// Everything that the backend on this machine knows, as files that people can read and edit. It is read when one of
// these is made and locked for other programs as long as it lives; `save` writes it back.
class BackendFolder {
public:
    using Scores = OrderedMap<std::string, int>;  // by account

    explicit BackendFolder(const std::string& path);
    void save() const;

    BackendAccount* findAccount(const std::string& playFabId);
    BackendAccount* findAccount(const std::string& kind, const std::string& proof);
    BackendAccount& addAccount();
    // None of the names in the folder comes from a player or an account.
    std::string newFile() const;
    std::string pathOf(const std::string& file) const { return path_ + "/files/" + file; }

    std::vector<BackendAccount> accounts;
    OrderedMap<std::string, Scores> leaderboards;
    OrderedMap<std::string, std::string> titleData;

private:
    struct Lock {
        explicit Lock(const std::string& path);
        ~Lock();
        Lock(const Lock&) = delete;
        Lock& operator=(const Lock&) = delete;
        const int file;
    };
    const std::string path_;
    const Lock lock_;
};

}  // namespace Kelmar
