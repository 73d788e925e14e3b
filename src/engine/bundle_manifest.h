#pragma once

#include <map>

#include "engine/bundle.h"

namespace engine {

// The names of all bundles and what each needs, as the packer wrote them.
class BundleManifest final : public Object {
public:
    static Ref<BundleManifest> parse(std::string name, std::string_view json);

    const std::string& name() const { return name_; }
    std::vector<std::string> bundles() const;
    // The bundles that a bundle needs, with `all` those that these need in turn.
    std::vector<std::string> dependencies(const std::string& bundle, bool all) const;

private:
    std::string name_;
    std::map<std::string, std::vector<std::string>> dependencies_;
};

// A hash of 128 bits, written as 32 hexadecimal digits. All zeros mean none and are written as the empty text.
class Hash128 {
public:
    Hash128() = default;
    static Hash128 parse(std::string_view text);
    static Hash128 of(std::string_view bytes);  // tells versions apart; no protection against forgery
    bool valid() const { return !digits_.empty(); }
    const std::string& toString() const { return digits_; }
    bool operator==(const Hash128&) const = default;

private:
    std::string digits_;
};

}  // namespace engine
