/*
 * Checks the storages that hand out files by name and version: folders with and without a memory,
 * addresses, a cache, the texts of a bundle, and one that holds nothing. Reading gives a future,
 * which textOf completes by running the engine and turns into a plain text, so contents and
 * failures are compared in the same way. The folder tests share one root below the data folder.
 */
#include "host/storage/asset_storage.h"

#include <filesystem>

#include "engine/files.h"
#include "engine/resources.h"
#include "tests/core/log_capture.h"
#include "tests/engine/running_engine.h"

namespace TorqEngine {
namespace {

class Storage : public RunningEngine {
protected:
    const std::string root = engine::Paths::data() + "/store";
    static std::string textOf(const FileFuture& file) {
        engine::Engine::runUntil([&] { return file->isCompleted(); }, 5);
        std::string text;
        file->onComplete([&](const Validation<FileBytes>& outcome) {
            // A failure becomes its message after "! ", so a test can recognise one by its first
            // two characters.
            text = outcome.hasException() ? "! " + outcome.exception().message() : outcome.value().text();
        });
        return text;
    }
};

TEST_F(Storage, AVersionBecomesPartOfTheName) {
    // Without a version the folders of the name stay. With one, just the last part is kept and the
    // version goes before the last dot: "a/b.tar.gz" with 3 becomes "b.tar=3.gz". A name without a
    // dot gets it at the end.
    const std::pair<std::pair<const char*, const char*>, const char*> cases[] = {
        {{"tables/Item.bytes", ""}, "/cfg/tables/Item.bytes"},
        {{"tables/Item.bytes", "7"}, "/cfg/Item=7.bytes"},
        {{"a/b.tar.gz", "3"}, "/cfg/b.tar=3.gz"},
        {{"a/main", "3"}, "/cfg/main=3"},
    };
    for (const auto& [file, name] : cases) EXPECT_EQ(fullNameOfFile("/cfg", file.first, file.second), name);
    // Neither the name nor the version may lead out of the folder.
    EXPECT_ANY_THROW(fullNameOfFile("/cfg", "../save", ""));
    EXPECT_ANY_THROW(fullNameOfFile("/cfg", "main", "/../../save"));
}

TEST_F(Storage, AFolderKnowsWhatItHeldAndWhatWasAdded) {
    engine::Files::makeFolder(root + "/deep");
    // This file has to be there before the storage is created, to show that it finds what the
    // folder already held.
    engine::Files::writeSafely(root + "/deep/old.txt", "old");
    DiskStorage disk(root);
    EXPECT_EQ(textOf(disk.getContent("deep/old.txt", "")), "old");
    // The form with one argument takes a full path, and backslashes are accepted in it.
    EXPECT_TRUE(disk.exists(root + "\\deep\\old.txt"));
    disk.addContent("new.txt", "2", "one", false);
    // The last argument allows overwriting. Without it the second text is dropped silently and
    // "one" stays.
    disk.addContent("new.txt", "2", "two", false);
    EXPECT_EQ(textOf(disk.getContent("new.txt", "2")), "one");
    disk.addContent("new.txt", "2", "two", true);
    EXPECT_EQ(textOf(disk.getContent("new.txt", "2")), "two");
    // Version 2 does not stand in for version 3.
    EXPECT_EQ(textOf(disk.getContent("new.txt", "3")),
              "! cant retrive file from this storage TorqEngine.IO.DiskStorage: " + root + "/new=3.txt");
    EXPECT_EQ(engine::Files::list(root), (std::vector<std::string>{"deep", "new=2.txt"}));  // nothing temporary stays
}

TEST_F(Storage, WhatCouldNotBeWrittenIsNotThere) {
    DiskStorage disk(root);
    std::filesystem::create_directories(root + "/taken");  // a folder is in the way
    EXPECT_THROW(disk.addContent("taken", "", "bytes", false), engine::FileError);
    // The failed file must not be remembered as added, and the folder of that name does not count
    // as a file.
    EXPECT_FALSE(disk.exists("taken", ""));
}

TEST_F(Storage, WhatWasWrittenCanStayInMemory) {
    CachedDiskStorage disk(root);
    disk.addContent("a.txt", "", "kept", false);
    // The file is changed behind the back of the storage, so "kept" can come from memory alone.
    engine::Files::writeSafely(root + "/a.txt", "changed");
    EXPECT_EQ(textOf(disk.getContent("a.txt", "")), "kept");
}

TEST_F(Storage, AddressesAreReadAnewEachTime) {
    engine::Files::makeFolder(root);
    engine::Files::writeSafely(root + "/a.txt", "one");
    WebStorage web(root);
    EXPECT_EQ(textOf(web.getContent("a.txt", "")), "one");
    engine::Files::writeSafely(root + "/a.txt", "two");
    EXPECT_EQ(textOf(web.getContent("a.txt", "")), "two");
    EXPECT_EQ(textOf(web.getContent("b.txt", "")).substr(0, 2), "! ");
    EXPECT_THROW(web.exists("a.txt", ""), NotSupportedError);

    LocalWebPersistentCacheStorage cache;
    const auto result = cache.getFile(root + "/a.txt", "7")->value();
    // The status is there at once. Whether the file can be read shows later, in the file's own
    // future, which is where the missing one fails.
    EXPECT_EQ(result.status, CacheStatus::Available);
    EXPECT_EQ(textOf(result.file), "two");
    const auto missing = cache.getFile(root + "/b.txt", "7")->value();
    EXPECT_EQ(textOf(missing.file).substr(0, 2), "! ");
}

TEST_F(Storage, TheTextsOfABundleAreFilesToo) {
    // The first line of a bundle gives the length of the index, and the index gives the length of
    // each text: "fresh" has 5 bytes.
    const std::string index = R"({"Assets/Texts/egg.txt": 5})";
    const auto bundle = engine::Bundle::read("BUNDLE " + std::to_string(index.size()) + "\n" + index + "fresh");
    AssetBundleStorage texts(bundle);
    EXPECT_EQ(texts.getFullAssetName("egg.txt"), "Assets/Texts/egg.txt");
    // The version plays no part in finding a text inside a bundle.
    EXPECT_EQ(textOf(texts.getContent("egg.txt", "7")), "fresh");
    EXPECT_EQ(textOf(texts.getContent("nut.txt", "")), "! Asset load failure!");
}

TEST_F(Storage, NothingIsInTheStorageThatHasNothing) {
    DummyAssetStorage none;
    // It claims to have whatever it is asked for, so the failure comes with the reading.
    EXPECT_TRUE(none.exists("anything", ""));
    EXPECT_EQ(textOf(none.getContent("anything", "")), "! no disk access");
    EXPECT_THROW(none.addContent("anything", "", "bytes", true), NotImplementedError);
}

}  // namespace
}  // namespace TorqEngine
