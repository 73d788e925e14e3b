/*
 * Reads the rows of a table's JSON text one after another as the table's own row type, and logs
 * and counts what goes wrong. An error while a row is read or its values are followed is caught
 * within that row, so the rows after it are still checked. Text that does not parse, or is not an
 * array, ends the check with one fault.
 */
#include "host/tables/table_check.h"

#include <map>

#include "engine/log.h"

namespace TorqEngine {
namespace {

using Kind = Type::Kind;

// Keeps references to the table and the callback, so both must outlive it. While row_ is 0 no row
// has begun, and a fault is reported without a row number.
class TableCheck {
public:
    TableCheck(const IConfigInfoLoader& table, const LookAtValue& look) : table_(table), look_(look) {}

    void check(const boost::json::value& from) {
        ++row_;
        const Type& type = table_.rowType();
        checkColumns(from);
        type.withNew([&](void* row) {
            guarded("", [&] {
                // If this throws, the row gets one fault for it, and its key and values are not
                // looked at.
                readJson(type, row, from, rowRules());
                const std::string key = table_.keyText(row);
                if (key.empty()) report("there is no key");
                // An existing entry is left as it is: if rows 2, 5 and 9 share a key, both later
                // ones name row 2.
                const auto [first, added] = rows_.try_emplace(key, row_);
                if (!added) report("the key " + key + " is that of row " + std::to_string(first->second));
                follow(type, row, "");
            });
        });
    }
    int faults() const { return faults_; }
    void report(const std::string& fault) {
        ++faults_;
        engine::Log::error(table_.dataPrefix() + ".json" + (row_ ? ", row " + std::to_string(row_) : "") + ": " +
                           fault);
    }

private:
    template <class Step>
    void guarded(const std::string& place, Step step) {
        try {
            step();
        } catch (...) {
            report(place + Exception::current().message());
        }
    }

    // Works on the JSON itself, before the row is read, so missing columns are reported even when
    // reading then fails.
    void checkColumns(const boost::json::value& from) {
        const auto* columns = from.if_object();
        if (!columns) return;
        for (const Type::Member& member : table_.recordType().members)
            if (member.type().kind != Kind::Optional && !columns->contains(member.name))
                report("there is no column " + std::string(member.name));
    }

    // The value itself is looked at before its parts, and a fault in it does not keep the parts
    // from being followed. The place is the name of the nearest member only; elements of a list
    // carry the name of the member that holds the list.
    void follow(const Type& type, const void* value, const std::string& place) {
        guarded(place, [&] { look_(type, value); });
        if (type.kind == Kind::Record)
            for (const Type::Member& member : type.members)
                follow(member.type(), member.at(const_cast<void*>(value)), std::string(member.name) + ": ");
        else if (type.each)
            type.each(value, [&](const void*, const void* element) { follow(type.element(), element, place); });
    }

    const IConfigInfoLoader& table_;
    const LookAtValue& look_;
    std::map<std::string, int> rows_;  // by key
    int row_ = 0, faults_ = 0;
};

}  // namespace

int checkTable(const IConfigInfoLoader& table, std::string_view text, const LookAtValue& look) {
    TableCheck check(table, look);
    try {
        const auto root = parseJson(text);
        for (const auto& row : root.as_array()) check.check(row);
    } catch (...) {
        check.report(Exception::current().message());
    }
    return check.faults();
}

}  // namespace TorqEngine
