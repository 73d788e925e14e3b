#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/errors.h"

namespace TorqStage {

using namespace TorqEngine;

// What the text beside a bundle tells of it.
struct AssetManifest {
    std::string bundleName;  // set by whoever asked for it
    std::int32_t manifestFileVersion = 0;
    std::uint32_t crc = 0;
    std::string assetFileHash, typeTreeHash;
    std::vector<std::string> assetNames;  // without folder and ending
    std::vector<std::string> assetPaths;
    std::vector<std::string> dependencies;

    // Sections begin in the first column: "Assets:", with their entries below. Anything malformed is a `FormatError`.
    static AssetManifest fromText(std::string_view text);
    std::string toString() const;
};

}  // namespace TorqStage
