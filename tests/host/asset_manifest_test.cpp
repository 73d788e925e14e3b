/*
 * Feeds bundle manifests to the parser as text and checks the fields it keeps, then checks that
 * malformed text throws a FormatError. No files or engine are needed.
 */
#include "host/assets/asset_manifest.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace TorqStage {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(AssetManifest, ReadsWhatTheGameNeedsOfABundle) {
    const AssetManifest manifest = AssetManifest::fromText(
        "ManifestFileVersion: 2\nCRC: 4294967295\r\n"
        "Hashes:\n  AssetFileHash:\n    format: 1\n    value: a1\n  OtherHash:\n    value: no\n  TypeTreeHash:\n    "
        "format: 1\n    value: b2\n"
        "HashAppended: 0\nClassTypes:\n- Class: 1\n  Script: none\n"
        "Assets:\n- Assets/Resources/a.b.c\n- Assets/Resources/UI/Shop.template\nDependencies:\n- /bundles/main\n- "
        "art");
    // The sample mixes both kinds of line ending and has none after its last line. OtherHash and
    // the class types are passed over without an error.
    EXPECT_EQ(manifest.manifestFileVersion, 2);
    EXPECT_EQ(manifest.crc, 4294967295u);
    EXPECT_EQ(manifest.assetFileHash, "a1");
    EXPECT_EQ(manifest.typeTreeHash, "b2");
    // A name loses the resource folders and just its last extension, so "a.b.c" becomes "a.b". A
    // dependency keeps what follows its last slash.
    EXPECT_THAT(manifest.assetNames, ElementsAre("a.b", "Shop"));
    EXPECT_THAT(manifest.assetPaths, ElementsAre("Assets/Resources/a.b.c", "Assets/Resources/UI/Shop.template"));
    EXPECT_THAT(manifest.dependencies, ElementsAre("main", "art"));
    EXPECT_THAT(manifest.bundleName, IsEmpty());
}

TEST(AssetManifest, AMarkBeforeTheFirstLineDoesNoHarm) {
    // The three bytes are the UTF-8 byte order mark, which would otherwise become part of the
    // first key.
    EXPECT_EQ(
        AssetManifest::fromText("\xEF\xBB\xBFManifestFileVersion: 3\nAssets:\nDependencies: []\n").manifestFileVersion,
        3);
}

TEST(AssetManifest, AnythingElseIsAnError) {
    // Keys must match in case, and an empty line in the middle is refused. 4294967296 is one more
    // than 32 bits can hold. A hash without its value fails both at the end of the text and before
    // another key.
    for (const char* text : {"CRC: 1\n\nAssets:", "Colour: red", "crc: 1", "CRC: 4294967296", "CRC: -1",
                             "ManifestFileVersion: two", "CRC 1", "Hashes:\n  AssetFileHash:\n    format: 1",
                             "Hashes:\n  AssetFileHash:\n    format: 1\n    value\nCRC: 1"})
        EXPECT_THROW(AssetManifest::fromText(text), FormatError) << text;
}

}  // namespace
}  // namespace TorqStage
