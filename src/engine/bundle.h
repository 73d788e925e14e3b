#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "core/shared_bytes.h"
#include "engine/operation.h"

namespace engine {

// What an asset is made from.
struct AssetFile {
    std::string name;  // "Assets/Resources/LocalUI/UIRoot.template"
    SharedBytes bytes;

    std::string stem() const;  // "UIRoot"
};

// The kinds of assets: which C++ class stands for which file ending, and how one is made.
class AssetKinds {
public:
    using Make = std::function<Ref<Object>(const AssetFile&)>;
    template <class T>
    static void add(std::string ending, Make make) {
        addKind(typeid(T), std::move(ending), std::move(make));
    }
    // A file that cannot be read is logged with its name and gives none.
    static Ref<Object> make(const AssetFile& file);
    // ".template" for a `SceneObject`; the empty text stands for any kind.
    static std::string endingOf(std::type_index type);

private:
    static void addKind(std::type_index type, std::string ending, Make make);
};

// A file of many assets: an index in JSON, then their bytes. Assets are found by their whole names.
class Bundle final : public Object {
public:
    // Done with none when the data is no bundle.
    static Ref<Load<Bundle>> decode(SharedBytes bytes);
    static Ref<Load<Bundle>> open(std::string file);
    static Ref<Bundle> read(SharedBytes bytes);

    std::vector<std::string> names() const;
    bool contains(std::string_view name) const { return files_.find(name) != files_.end(); }
    // None for a missing asset and for one of another kind.
    template <class T>
    Ref<T> load(std::string_view name) {
        return as<T>(loadFrom(bytes_, name));
    }
    template <class T>
    Ref<Load<T>> loadAsync(std::string_view name) {
        auto load = std::make_shared<Load<T>>();
        load->arrive([load = load.get(), self = refTo(this), name = std::string(name), bytes = bytes_] {
            load->finishWith(as<T>(self->loadFrom(bytes, name)));
        });
        return load;
    }
    template <class T>
    Ref<T> first() {
        for (const auto& name : names())
            if (auto found = load<T>(name)) return found;
        return {};
    }
    // Lets go of the file. What was loaded from it stays, and what is on its way still arrives.
    void unload() { bytes_ = {}; }

private:
    Ref<Object> loadFrom(const SharedBytes& bytes, std::string_view name);

    struct File {
        std::size_t offset, size;
    };
    SharedBytes bytes_;  // none once it is unloaded
    std::map<std::string, File, std::less<>> files_;
    std::map<std::string, std::weak_ptr<Object>, std::less<>> loaded_;
};

}  // namespace engine
