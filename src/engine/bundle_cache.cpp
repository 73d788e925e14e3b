#include "engine/bundle_cache.h"

#include "engine/files.h"
#include "engine/log.h"
#include "engine/web.h"

namespace engine {
namespace {

std::string folderOf(const std::string& name) { return Paths::inside(Paths::data() + "/bundles", name); }

void keep(const std::string& name, const Hash128& hash, std::string_view bytes) {
    try {
        Files::makeFolder(folderOf(name));
        Files::writeSafely(folderOf(name) + "/" + hash.toString(), bytes);
    } catch (const FileError& error) {
        Log::warning(error.message());  // the game goes on with what has come, and fetches it again next time
    }
}

void download(const Ref<WebRequest>& request, const std::string& name, const Hash128& hash,
              const Ref<Load<Bundle>>& load) {
    request->send()->whenDone([=, request = request.get()] {
        if (!request->errorText().empty()) return load->finish(Exception(Error(request->errorText())));
        if (hash.valid() && Hash128::of(request->bytes()) != hash)
            return load->finish(Exception(FormatError("The bundle " + name + " was changed on its way")));
        const auto bundle = Bundle::read(request->bytes());
        if (bundle && hash.valid()) keep(name, hash, request->bytes());
        load->finishWith(bundle);
    });
}

}  // namespace

std::vector<Hash128> BundleCache::versions(const std::string& name) {
    std::vector<Hash128> hashes;
    for (const std::string& file : Files::list(folderOf(name)))
        if (file.size() == 32) hashes.push_back(Hash128::parse(file));  // others are half written
    return hashes;
}

void BundleCache::keepOnly(const std::string& name, const Hash128& hash) {
    for (const std::string& file : Files::list(folderOf(name)))
        if (file != hash.toString()) Files::remove(folderOf(name) + "/" + file);
}

Ref<Load<Bundle>> BundleCache::fetch(const std::string& url, const Hash128& hash, Ref<WebRequest> request) {
    const std::string name = url.substr(url.rfind('/') + 1);
    const std::string file = folderOf(name) + "/" + hash.toString();
    auto load = std::make_shared<Load<Bundle>>();
    if (!request) request = std::make_shared<WebRequest>(url);
    if (!hash.valid() || !Files::exists(file)) {
        download(request, name, hash, load);
        return load;
    }
    const auto kept = Bundle::open(file);
    kept->whenDone([=, kept = kept.get()] {
        kept->result() ? load->finishWith(kept->result()) : download(request, name, hash, load);
    });
    return load;
}

}  // namespace engine
