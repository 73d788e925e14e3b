#include "engine/bundle.h"

#include <boost/json/object.hpp>
#include <charconv>

#include "core/json.h"
#include "engine/files.h"
#include "engine/log.h"

namespace engine {
namespace {

struct Kind {
    std::string ending;
    AssetKinds::Make make;
};

std::map<std::type_index, Kind>& kinds() {
    static auto* all = new std::map<std::type_index, Kind>;
    return *all;
}

constexpr std::string_view mark = "BUNDLE ";

}  // namespace

std::string AssetFile::stem() const {
    const std::size_t start = name.rfind('/') + 1;
    return name.substr(start, name.rfind('.') - start);
}

void AssetKinds::addKind(std::type_index type, std::string ending, Make make) {
    kinds().insert_or_assign(type, Kind{std::move(ending), std::move(make)});
}

std::string AssetKinds::endingOf(std::type_index type) {
    const auto at = kinds().find(type);
    return at == kinds().end() ? "" : at->second.ending;
}

Ref<Object> AssetKinds::make(const AssetFile& file) {
    for (const auto& [type, kind] : kinds()) {
        if (!file.name.ends_with(kind.ending)) continue;
        Ref<Object> made;
        try {
            made = kind.make(file);
        } catch (const std::exception& error) {
            Log::error("The asset " + file.name + " cannot be read: " + Exception::current().message());
        }
        return made;
    }
    return {};
}

Ref<Bundle> Bundle::read(SharedBytes file) {
    // "BUNDLE <length of the index>\n", the index, the files.
    const std::string_view bytes = file;
    if (!bytes.starts_with(mark)) return {};
    std::size_t length = 0;
    const std::size_t line = bytes.find('\n');
    if (line == std::string::npos) return {};
    std::from_chars(bytes.data() + mark.size(), bytes.data() + line, length);
    const std::size_t start = line + 1 + length;
    if (length == 0 || start < length || start > bytes.size()) return {};
    auto bundle = std::make_shared<Bundle>();
    try {
        const auto index = parseJson(bytes.substr(line + 1, length));
        std::size_t offset = start;
        for (const auto& [name, size] : index.as_object()) {
            const auto count = static_cast<std::size_t>(size.as_int64());
            if (count > bytes.size() - offset) return {};
            bundle->files_.emplace(std::string(name), File{offset, count});
            offset += count;
        }
    } catch (const std::exception&) {
        return {};
    }
    bundle->bytes_ = std::move(file);
    return bundle;
}

Ref<Load<Bundle>> Bundle::decode(SharedBytes bytes) {
    auto load = std::make_shared<Load<Bundle>>();
    load->arrive([load = load.get(), bytes = std::move(bytes)]() mutable { load->finishWith(read(std::move(bytes))); });
    return load;
}

Ref<Load<Bundle>> Bundle::open(std::string file) {
    auto load = std::make_shared<Load<Bundle>>();
    load->arrive([load = load.get(), file = std::move(file)] {
        load->finishWith(Files::exists(file) ? read(Files::map(file)) : Ref<Bundle>());
    });
    return load;
}

std::vector<std::string> Bundle::names() const {
    std::vector<std::string> names;
    for (const auto& [name, file] : files_) names.push_back(name);
    return names;
}

Ref<Object> Bundle::loadFrom(const SharedBytes& bytes, std::string_view name) {
    const auto at = files_.find(name);
    if (at == files_.end() || bytes.empty()) return {};
    auto& kept = loaded_[at->first];
    if (const auto there = kept.lock()) return there;
    const Ref<Object> made = AssetKinds::make({at->first, bytes.piece(at->second.offset, at->second.size)});
    kept = made;
    return made;
}

}  // namespace engine
