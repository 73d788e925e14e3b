/*
 * Checks when a set of source files counts as unchanged. Two small files are written, found
 * changed, marked, and then asked about again with one thing altered at a time: the set of files,
 * the target name, the contents of a file.
 */
#include "host/tables/source_changes.h"

#include "engine/preferences.h"
#include "tests/engine/running_engine.h"

using namespace TorqEngine;

class SourceChangesTest : public RunningEngine {};

TEST_F(SourceChangesTest, OnlyWhatWasMarkedAndIsStillTheSameIsUnchanged) {
    const std::string root = engine::Paths::data() + "/sources/";
    engine::Files::makeFolder(root + "Eggs");
    const std::string one = root + "Eggs/one.csv", two = root + "Eggs/two.csv";
    engine::Files::writeQuickly(one, "abc");
    engine::Files::writeQuickly(two, "2");
    const SourceChanges eggs("Eggs", "Eggs.bytes", root);

    EXPECT_TRUE(eggs.isChanged({one, two}));
    EXPECT_TRUE(engine::Log::contains("No File List Record for: Eggs"));
    eggs.markChanges({one, two});
    EXPECT_FALSE(eggs.isChanged({one, two}));
    EXPECT_EQ(engine::Preferences::get("ExcelDataLoader_Eggs_Files"), "one.csv;two.csv");
    EXPECT_EQ(engine::Preferences::get("ExcelDataLoader_Eggs_one.csv"), "qZk+NkcGgWq6PiVxeFDCbJzQ2J0=");
    // The stored list names both files, so asking about a part of them is a change as well.
    EXPECT_TRUE(eggs.isChanged({one}));
    EXPECT_TRUE(SourceChanges("Eggs", "Other.bytes", root).isChanged({one, two}));

    // The new text is as long as the old one, so the size alone could not show this change.
    engine::Files::writeQuickly(two, "3");
    EXPECT_TRUE(eggs.isChanged({one, two}));
    EXPECT_TRUE(engine::Log::contains("File Changed: two.csv"));
}
