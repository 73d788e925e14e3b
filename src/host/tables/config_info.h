#pragma once

#include "core/json.h"
#include "core/process_wide.h"
#include "host/storage/asset_storage.h"
#include "host/tables/info_manager.h"

namespace TorqEngine {

// What boot needs of a table, whatever its rows are.
class IConfigInfoLoader {
public:
    virtual ~IConfigInfoLoader() = default;
    virtual std::string dataPrefix() const;  // the name of its file: that of its rows, unless a table says otherwise
    std::string byteFileName() const { return dataPrefix() + ".bytes"; }
    // Reads the rows once; later calls give the same future. A file that cannot be read leaves the table empty and
    // succeeds, one that cannot be decoded fails. With `build` the table makes its file first.
    virtual Ref<FutureWithProgress<bool>> loadConfig(const Ref<IAssetStorage>& storage, bool build = false) = 0;
    virtual Ref<FutureWithProgress<bool>> loadConfigFuture() const = 0;

    // What a table may add of its own: how its file is made out of spreadsheets (`SourceChanges` knows the changed
    // ones), whether their formulas have to be worked out for that, and what comes once all tables are there.
    virtual void buildBytes(const Ref<IAssetStorage>&) {}
    virtual bool recalculateExcel() const { return true; }
    using Loaders = std::vector<IConfigInfoLoader*>;
    virtual Ref<FutureWithProgress<bool>> postProcessData(const Loaders&) {
        return FutureWithProgress<>::success(true);
    }

    // For `checkTable`: how a row is held, what it is made of, and its key.
    virtual const Type& rowType() const = 0;
    const Type& recordType() const;
    virtual std::string keyText(const void* row) const = 0;
};

// Row files are lists of rows: texts and numbers as they are, enumerations by name, vectors as lists.
const JsonRules& rowRules();

namespace detail {
void loadRows(IAssetStorage& storage, const std::string& file, const Promise<bool>& loaded,
              Procedure<boost::json::value> addRow, Procedure<> onLoadComplete);
}

// A table of balancing data. TManager is the table itself: there is one of each in the process.
template <class K, class V, class TManager>
class ExcelConfigInfoManager : public InfoManager<K, V>, public IConfigInfoLoader {
public:
    using InfoManager<K, V>::InfoManager;

    static const Ref<TManager>& instance() { return singleton<TManager>(); }

    Ref<FutureWithProgress<bool>> loadConfigFuture() const final { return promise_.futureWithProgress(); }
    Ref<FutureWithProgress<bool>> loadConfig(const Ref<IAssetStorage>& storage, bool build = false) final {
        if (!std::exchange(loading_, true)) {
            if (build) buildBytes(storage);
            const auto addRow = [this](const boost::json::value& from) {
                V row{};
                readJson(row, from, rowRules());
                this->add(row);
            };
            detail::loadRows(*storage, byteFileName(), promise_, addRow,
                             bind(this, &ExcelConfigInfoManager::onLoadComplete));
        }
        return loadConfigFuture();
    }

    // The rows themselves, for whoever changes them after loading.
    OrderedMap<K, V>& getMutableInfo() { return this->infos; }
    std::vector<V>& getMutableInfoList() { return this->infoList; }
    // The rows by their keys, as JSON.
    std::string toString() const override {
        std::string text = "{";
        for (const auto& [key, row] : this->infos) {
            if (text.size() > 1) text += ',';
            writeJsonText(toText(key), text);
            text += ':';
            writeJson(rowType(), &row, rowRules(), text);
        }
        return text + '}';
    }

    const Type& rowType() const final { return typeOf<V>(); }
    std::string keyText(const void* row) const final { return toText(this->keyOf(*static_cast<const V*>(row))); }

protected:
    // Builds what the table derives from its rows.
    virtual void onLoadComplete() {}

private:
    PromiseWithProgress<bool> promise_;
    bool loading_ = false;
};

}  // namespace TorqEngine
