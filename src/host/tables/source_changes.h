#pragma once

#include <string>
#include <vector>

#include "engine/files.h"

namespace TorqEngine {

// Knows whether the spreadsheets behind a table have changed since they were last marked. What it remembers of them
// lies among the preferences of this device.
class SourceChanges {
public:
    using Files = std::vector<std::string>;

    SourceChanges(const std::string& folderName, const std::string& byteFileName,
                  const std::string& excelPath = engine::Paths::content() + "/Data/");

    bool isChanged(const Files& files) const;
    void markChanges(const Files& files) const;

private:
    std::string relativeName(const std::string& file) const;
    std::string joinedNames(const Files& files) const;
    bool fileIsChanged(const std::string& file) const;

    std::string folderName_, sourceFolder_, prefix_, filesKey_, outputKey_;
};

}  // namespace TorqEngine
