#include "host/assets/asset_manifest.h"

#include <charconv>

#include "core/extensions/string_extension_methods.h"
#include "core/parse.h"

namespace TorqStage {
namespace {

bool startsWithLetter(std::string_view line) {
    const auto c = static_cast<unsigned char>(line.empty() ? ' ' : line[0]);
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

// What stands between the first ": " and the next one.
std::string_view valueOf(std::string_view line) {
    const std::size_t at = line.find(": ");
    if (at == std::string_view::npos) throw FormatError("The manifest line \"" + std::string(line) + "\" has no value");
    line.remove_prefix(at + 2);
    return line.substr(0, line.find(": "));
}

template <class Number>
Number numberOf(std::string_view line) {
    const std::string_view text = trimmed(valueOf(line));
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        throw FormatError("\"" + std::string(text) + "\" is no number for a manifest");
    return number;
}

struct Lines {
    std::string_view rest;

    bool ended() const { return rest.empty(); }
    std::string_view next() {
        if (ended()) throw FormatError("The manifest ends too early");
        const std::size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
        const std::string_view line = rest.substr(0, end);
        rest.remove_prefix(end);
        if (rest.starts_with("\r\n"))
            rest.remove_prefix(2);
        else if (!rest.empty())
            rest.remove_prefix(1);
        return line;
    }
    // The entries of a list: "- Assets/Resources/LocalUI/UIRoot.template".
    template <class Take>
    void entries(Take take) {
        while (rest.starts_with('-')) {
            std::string_view entry = next();
            entry.remove_prefix(std::min(entry.find_first_not_of("- "), entry.size()));
            take(entry);
        }
    }
};

}  // namespace

AssetManifest AssetManifest::fromText(std::string_view text) {
    AssetManifest manifest;
    std::string section = "ManifestFileVersion";
    for (Lines lines{text}; !lines.ended();) {
        const std::string_view line = lines.next();
        if (line.empty()) throw FormatError("A manifest has no empty lines");
        if (startsWithLetter(line)) section = trimmed(line.substr(0, line.find(':')));
        if (section == "ManifestFileVersion") {
            manifest.manifestFileVersion = numberOf<std::int32_t>(line);
        } else if (section == "CRC") {
            manifest.crc = numberOf<std::uint32_t>(line);
        } else if (section == "Hashes") {
            do {
                const std::string_view entry = trimmed(lines.next());
                std::string* hash = entry.starts_with("AssetFileHash")  ? &manifest.assetFileHash
                                    : entry.starts_with("TypeTreeHash") ? &manifest.typeTreeHash
                                                                        : nullptr;
                if (!hash) continue;
                lines.next();
                *hash = valueOf(trimmed(lines.next()));
            } while (!startsWithLetter(lines.rest));
        } else if (section == "Assets") {
            lines.entries([&](std::string_view path) {
                manifest.assetPaths.emplace_back(path);
                const std::string_view file = path.substr(path.rfind('/') + 1);
                manifest.assetNames.emplace_back(file.substr(0, file.rfind('.')));
            });
        } else if (section == "Dependencies") {
            lines.entries(
                [&](std::string_view path) { manifest.dependencies.emplace_back(path.substr(path.rfind('/') + 1)); });
        } else if (section != "HashAppended" && section != "ClassTypes") {
            throw FormatError("A manifest has no section \"" + section + "\"");
        }
    }
    return manifest;
}

std::string AssetManifest::toString() const {
    const auto joined = [](const auto& texts) { return StringExtensionMethods::join(texts, ", "); };
    return "[AssetManifest:\nmanifestFileVersion=" + std::to_string(manifestFileVersion) +
           "\ncrc=" + std::to_string(crc) + "\nassetFileHash=" + assetFileHash + "\ntypeTreeHash=" + typeTreeHash +
           "\nassetNames:\n" + joined(assetNames) + "\nassetPaths:\n" + joined(assetPaths) + "\ndependencies:\n" +
           joined(dependencies) + "\n]";
}

}  // namespace TorqStage
