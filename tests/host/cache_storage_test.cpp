/*
 * Puts the storages that keep downloaded files on the device in front of a pretended web server. A
 * request returns a status at once together with a future for the file, and textOf runs the engine
 * until that future ends. The server writes down what it handed out, which shows whether a
 * download happened and in which order. Kept files lie in a folder named after the file, with the
 * version at the end of the file name, and several tests prepare or inspect those folders
 * directly.
 */
#include "host/storage/cache_storage.h"

#include <filesystem>

#include "engine/files.h"
#include "engine/web.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

using engine::Files;
using engine::Web;

// A server that takes a second for each file and names it in its answer.
class Caches : public RunningEngine {
protected:
    Caches() {
        Web::setDelay(1);
        Web::serve("store:", [this](const Web::Asked& asks) -> std::optional<std::string> {
            // The last part of the address is noted, so version 1 of "store:nest/red.bundle"
            // appears as "red.bundle.1". A name that starts with "gone" gets no content, and the
            // client sees a 404.
            served.push_back(asks.address.substr(asks.address.rfind('/') + 1));
            if (served.back().starts_with("gone")) return std::nullopt;
            return "the file " + served.back();
        });
    }
    // A failure becomes a text as well, marked with "! " in front, so a test can compare either
    // outcome with a string.
    static std::string textOf(const FileFuture& file) {
        engine::Engine::runUntil([&] { return file->isCompleted(); }, 20);
        return file->isSuccess() ? file->value().text() : "! " + file->exception().message();
    }
    static GetResult ask(ICacheStorage& cache, const std::string& path, const std::string& version) {
        // The outer answer can be read without running the engine; just the file inside it takes
        // time.
        return cache.getFile(path, version)->value();
    }

    std::vector<std::string> served;
    const std::string folder = engine::Paths::data() + "/eggs";
};

TEST_F(Caches, TheNewestVersionOfAFileStaysOnTheDevice) {
    const auto cache = make<PersistentCacheStorage>("eggs", 2);
    const auto first = ask(*cache, "store:nest/red.bundle", "1");
    EXPECT_EQ(first.status, CacheStatus::Unavailable);
    EXPECT_EQ(textOf(first.file), "the file red.bundle.1");
    const auto kept = ask(*cache, "store:nest/red.bundle", "1");
    EXPECT_EQ(kept.status, CacheStatus::Available);
    EXPECT_EQ(textOf(kept.file), "the file red.bundle.1");
    // This version is already kept, so fetching it in advance must not reach the server. The count
    // of 2 at the end covers this.
    cache->prefetch("store:nest/red.bundle", "1");

    const auto second = ask(*cache, "store:nest/red.bundle", "2");
    // OutDated means that another version is on the device. The new one is still downloaded, and
    // the old file is removed once it has come.
    EXPECT_EQ(second.status, CacheStatus::OutDated);
    EXPECT_EQ(textOf(second.file), "the file red.bundle.2");
    EXPECT_EQ(Files::list(folder + "/red"), std::vector<std::string>{"red.bundle.2"});
    EXPECT_EQ(served.size(), 2u);
}

TEST_F(Caches, WhatCannotBeKeptOrReadIsNotTakenForTheFile) {
    const auto cache = make<PersistentCacheStorage>("eggs", 1);
    Files::makeFolder(folder + "/red/red.2/in the way");
    Files::writeSafely(folder + "/red/red.1", "the old one");
    // Leaves a folder under the very name that version 3 of the file would have, so the cache
    // finds something there that cannot be read as a file.
    std::filesystem::rename(folder + "/red/red.2", folder + "/red/red.3");
    EXPECT_EQ(textOf(ask(*cache, "store:nest/red", "3").file).substr(0, 2), "! ");  // a folder, no file
    std::filesystem::create_directories(folder + "/blue.1");
    // A plain file takes the name of the folder that the cache needs. The download still reaches
    // the caller, but it cannot be kept, so the next request must not report it as available.
    Files::writeSafely(folder + "/blue", "a file where the folder should be");
    EXPECT_EQ(textOf(ask(*cache, "store:nest/blue", "1").file), "the file blue.1");
    EXPECT_TRUE(engine::Log::contains("Cannot make the folder"));
    EXPECT_NE(ask(*cache, "store:nest/blue", "1").status, CacheStatus::Available);
    EXPECT_EQ(Files::read(folder + "/red/red.1"), "the old one");
}

TEST_F(Caches, WhoAsksGoesBeforeWhatIsFetchedInAdvance) {
    // With one download at a time, the order in which the server answers shows who was preferred.
    const auto cache = make<PersistentCacheStorage>("eggs", 1);
    cache->prefetch("store:nest/early", "");
    cache->prefetch("store:nest/wanted", "");
    const auto wanted = ask(*cache, "store:nest/wanted", "").file;  // takes the place of the one that runs
    const auto failing = ask(*cache, "store:nest/gone", "").file;
    const auto last = ask(*cache, "store:nest/last", "").file;
    EXPECT_EQ(textOf(wanted), "the file wanted");
    // The failing request has not even ended when the first is done, which shows that it had to
    // wait its turn.
    EXPECT_FALSE(failing->isCompleted());
    EXPECT_EQ(textOf(failing), "! Download file failed: url=store:nest/gone, responseCode=404, error=\"HTTP/1.1 404\"");
    EXPECT_EQ(textOf(last), "the file last");  // a failure frees its place
    EXPECT_TRUE(engine::Engine::runUntil([&] { return Files::exists(folder + "/early/early"); }, 5));
    // "early" was started first but aborted before the server answered it, so it appears once, at
    // the very end, when nobody else is waiting.
    EXPECT_EQ(served, (std::vector<std::string>{"wanted", "gone", "last", "early"}));
    EXPECT_TRUE(
        engine::Log::contains("Change download priority from Prefetch to RequestImmediately: store:nest/wanted"));
    EXPECT_TRUE(engine::Log::contains("Download file aborted: store:nest/early"));
}

TEST_F(Caches, TablesAndFoldersCanBeReadThroughACache) {
    const auto tables = make<PersistentConfigInfoCacheStorage>("eggs", "store:tables/");
    EXPECT_FALSE(tables->exists("EggInfo.bytes", "4"));
    // The name is added to the given address and the version to the name. Reading the table also
    // keeps it, which is why exists() changes from false to true.
    EXPECT_EQ(textOf(tables->getContent("EggInfo.bytes", "4")), "the file EggInfo.bytes.4");
    EXPECT_TRUE(tables->exists("EggInfo.bytes", "4"));
    // The storage fills itself from the server and refuses content from outside.
    EXPECT_THROW(tables->addContent("EggInfo.bytes", "4", "", true), NotSupportedError);

    const std::string file = folder + "/EggInfo/EggInfo.bytes.4";
    const auto local = make<LocalPersistentCacheStorage>(folder);
    // The local storage takes the full path of a file and pays no heed to the version, as "any"
    // shows. A path outside its folder ends in a failure.
    EXPECT_EQ(textOf(ask(*local, file, "any").file), "the file EggInfo.bytes.4");
    EXPECT_EQ(textOf(ask(*local, "/etc/hostname", "").file).substr(0, 2), "! ");
}

}  // namespace
}  // namespace TorqStage
