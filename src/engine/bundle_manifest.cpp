#include "engine/bundle_manifest.h"

#include <fmt/format.h>

#include <algorithm>
#include <boost/json/object.hpp>

#include "core/json.h"

namespace engine {

Ref<BundleManifest> BundleManifest::parse(std::string name, std::string_view json) {
    auto manifest = std::make_shared<BundleManifest>();
    manifest->name_ = std::move(name);
    const auto file = parseJson(json);
    for (const auto& [bundle, entry] : file.as_object())
        readJson(manifest->dependencies_[std::string(bundle)], entry.at("dependencies"), {});
    return manifest;
}

std::vector<std::string> BundleManifest::bundles() const {
    std::vector<std::string> names;
    for (const auto& [name, needs] : dependencies_) names.push_back(name);
    return names;
}

std::vector<std::string> BundleManifest::dependencies(const std::string& bundle, bool all) const {
    const auto at = dependencies_.find(bundle);
    std::vector<std::string> names = at == dependencies_.end() ? std::vector<std::string>() : at->second;
    for (std::size_t i = 0; all && i < names.size(); ++i)
        for (const std::string& further : dependencies(names[i], false))
            if (further != bundle && std::find(names.begin(), names.end(), further) == names.end())
                names.push_back(further);
    return names;
}

Hash128 Hash128::of(std::string_view bytes) {
    const auto half = [&](std::uint64_t hash) {
        for (const char c : bytes) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3;
        return hash;
    };
    return parse(fmt::format("{:016x}{:016x}", half(0xcbf29ce484222325), half(0x9E3779B97F4A7C15)));
}

Hash128 Hash128::parse(std::string_view text) {
    Hash128 hash;
    const bool good = text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos;
    if (!good) throw FormatError("\"" + std::string(text) + "\" is no hash");
    if (text.find_first_not_of('0') == std::string_view::npos) return hash;
    for (const char c : text) hash.digits_ += static_cast<char>(c >= 'A' && c <= 'F' ? c + 32 : c);
    return hash;
}

}  // namespace engine
