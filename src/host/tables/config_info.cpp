#include "host/tables/config_info.h"

#include "engine/log.h"

namespace TorqEngine {

std::string IConfigInfoLoader::dataPrefix() const { return shortTypeName(*recordType().info); }

const Type& IConfigInfoLoader::recordType() const {
    const Type& row = rowType();
    return row.kind == Type::Kind::Optional ? row.element() : row;
}

const JsonRules& rowRules() {
    static const JsonRules rules{.positional = true};
    return rules;
}

void detail::loadRows(IAssetStorage& storage, const std::string& file, const Promise<bool>& loaded,
                      Procedure<boost::json::value> addRow, Procedure<> onLoadComplete) {
    storage.getContent(file, "")->onComplete([=](const Validation<FileBytes>& outcome) {
        if (outcome.hasException()) {
            engine::Log::exception(outcome.exception());
        } else {
            std::size_t row = 0;  // counted from 1
            try {
                const auto root = parseJson(outcome.value());
                const auto* rows = root.if_array();
                if (!rows || rows->empty()) engine::Log::info("Reading Bytes: " + file + (rows ? " EMPTY" : " NULL"));
                while (rows && row < rows->size()) addRow((*rows)[row++]);
            } catch (...) {
                return loaded.reject(Exception(FormatError(file + (row ? ", row " + std::to_string(row) : "") + ": " +
                                                           Exception::current().message())));
            }
        }
        try {
            onLoadComplete();
            loaded.resolve(true);
        } catch (...) {
            loaded.reject(Exception(InvalidOperationError(file + ": " + Exception::current().message())));
        }
    });
}

}  // namespace TorqEngine
