/*
 * Loads a small table through its manager from a storage in memory, and runs the separate table
 * check over rows with faults. The manager decodes the rows, files them by key and completes its
 * future, and tests read them back through the same singleton. The storage answers at once, so no
 * test here has to run the engine. Loading and checking differ in strictness: a load fills absent
 * members with defaults and drops repeated keys, while the check reports both.
 */
#include "host/tables/config_info.h"

#include "core/vectors.h"
#include "host/tables/table_check.h"
#include "tests/engine/running_engine.h"

using namespace TorqEngine;

namespace {

enum class Breed { Green, Red };
BOOST_DESCRIBE_ENUM(Breed, Green, Red)

struct HatcheryInfo {
    std::string id;
    Breed breed = Breed::Green;
    BigInt price;
    Vector2 place;
};
// These names are the columns of the table: a column that is not among them makes a load fail.
BOOST_DESCRIBE_STRUCT(HatcheryInfo, (), (id, breed, price, place))

struct HatcheryInfoManager : ExcelConfigInfoManager<std::string, Ref<HatcheryInfo>, HatcheryInfoManager> {
    HatcheryInfoManager() : ExcelConfigInfoManager([](const Ref<HatcheryInfo>& row) { return row->id; }) {}
    std::string dataPrefix() const override { return "HatcheryInfo"; }
    void buildBytes(const Ref<IAssetStorage>& storage) override {
        // Replaces the stored content by one row, which shows afterwards that the table was built
        // before it was read.
        storage->addContent(byteFileName(), "", R"([{"id": "new"}])", true);
    }
    void onLoadComplete() override { ++completed; }
    int completed = 0;
};

// One file, in memory.
struct OneFile : IAssetStorage {
    FileFuture getContent(const std::string& path, const std::string&) override {
        ++reads;
        // Empty content stands for a file that is not there. The read is counted before this, so
        // failed ones count too.
        if (path != "HatcheryInfo.bytes" || content.empty())
            return FutureWithProgress<>::failure<FileBytes>(Error("No such file: " + path));
        return FutureWithProgress<>::success(FileBytes(content));
    }
    void addContent(const std::string&, const std::string&, std::string_view bytes, bool) override { content = bytes; }
    bool exists(const std::string&, const std::string&) const override { return true; }
    std::string content;
    int reads = 0;
};

class ConfigInfo : public RunningEngine {
protected:
    Ref<FutureWithProgress<bool>> load(const std::string& content) {
        file->content = content;
        return table->loadConfig(file);
    }
    const Ref<OneFile> file = std::make_shared<OneFile>();
    const Ref<HatcheryInfoManager> table = HatcheryInfoManager::instance();
};

}  // namespace

TEST_F(ConfigInfo, RowsComeInFileOrderAndByTheirKeys) {
    // The future is asked for before any load has begun; it must be the one that the later load
    // completes.
    const auto loading = table->loadConfigFuture();
    EXPECT_EQ(loading->progress(), 0);
    // The price is written as text because it is larger than a 64-bit integer can hold. "south"
    // names no other columns and is still accepted.
    load(R"([{"id": "north", "breed": "Red", "price": "100000000000000000000", "place": [1.5, -2]},
             {"id": "south"},
             {"id": "north", "breed": "Green"},
             {"breed": "Green"}])");
    EXPECT_TRUE(loading->isSuccess());
    ASSERT_EQ(table->allValues().size(), 2u);  // the second "north" and the one without a key are dropped
    const auto north = table->get("north");
    // Red comes from the first "north"; the later row with Green did not replace it.
    EXPECT_EQ(north->breed, Breed::Red);
    EXPECT_EQ(north->price, BigInt("100000000000000000000"));
    EXPECT_EQ(north->place, (Vector2{1.5f, -2}));
    EXPECT_EQ(table->getFirst(), north);
    EXPECT_FALSE(table->get("east"));
    for (const char* line : {"HatcheryInfoManager Key: east not found.", "Exception at data with key: north"})
        EXPECT_TRUE(engine::Log::contains(line)) << line;
    // A loaded table is not loaded again: neither the file is read nor onLoadComplete called a
    // second time.
    table->loadConfig(file);
    EXPECT_EQ(file->reads, 1);
    EXPECT_EQ(table->completed, 1);
}

TEST_F(ConfigInfo, ATableShowsItsRowsAndLetsThemBeChanged) {
    EXPECT_EQ(table->toString(), "{}");
    load(R"([{"id": "north", "breed": "Red", "price": "5", "place": [1.5, -2]}])");
    // The row is shared, not copied, so the new price of 6 shows up in the text of the table.
    table->getMutableInfo().at("north")->price = 6;
    EXPECT_EQ(table->toString(), R"({"north":{"id":"north","breed":"Red","price":"6","place":{"x":1.5,"y":-2}}})");
    table->getMutableInfoList().clear();
    EXPECT_TRUE(table->allValues().empty());
}

TEST_F(ConfigInfo, ATableMakesItsFileFirstWhenItIsAskedTo) {
    // The storage is still empty here. The second argument makes the table write its file first,
    // and the load then finds the row "new".
    EXPECT_TRUE(table->loadConfig(file, true)->isSuccess());
    EXPECT_TRUE(table->containsKey("new"));
}

TEST_F(ConfigInfo, AMissingFileLeavesTheTableEmptyAndTheGameStarts) {
    // A missing file counts as a successful load of no rows, and onLoadComplete still runs, so
    // nothing that waits for the table is held up.
    EXPECT_TRUE(load("")->isSuccess());
    EXPECT_TRUE(table->allValues().empty());
    EXPECT_EQ(table->completed, 1);
}

TEST_F(ConfigInfo, AFileThatCannotBeDecodedFailsAndIsNamed) {
    // Unlike a missing file, one with an unknown column is a failure. The message counts rows from
    // 1.
    const auto loaded = load(R"([{"id": "north", "colour": 1}])");
    ASSERT_TRUE(loaded->isFailure());
    loaded->onFailure([](const Exception& error) {
        EXPECT_THAT(error.message(), testing::HasSubstr("HatcheryInfo.bytes, row 1: colour"));
    });
}

TEST_F(ConfigInfo, ACheckNamesFileRowAndReasonOfEveryFault) {
    const std::string rows = R"([{"id": "a", "breed": "Green", "price": "1", "place": [0, 0]},
        {"id": "b", "breed": "Blue", "price": "1", "place": [0, 0]},
        {"id": "c", "breed": "Green", "price": "1", "place": [0, 0], "colour": 1},
        {"id": "d", "breed": "Green", "place": [0, 0]},
        {"id": "a", "breed": "Green", "price": "-5", "place": [0, 0]},
        {"id": "", "breed": "Green", "price": "1", "place": [0, 0]}])";
    // Called with the type of a value and its address. The kind must be compared before the cast,
    // since the pointer says nothing about what it points to.
    const auto look = [](const Type& type, const void* value) {
        if (type.kind == Type::Kind::BigInteger && *static_cast<const BigInt*>(value) < 0)
            throw Error("nothing costs that");
    };
    // Rows 2, 3, 4 and 6 have one fault each and row 5 has two, its repeated key and its negative
    // price, which makes 6. The check goes on after a fault.
    EXPECT_EQ(checkTable(*table, rows, look), 6);
    for (const char* fault :
         {"HatcheryInfo.json, row 2: breed: Blue cannot be read",
          "HatcheryInfo.json, row 3: colour: there is no such member",
          "HatcheryInfo.json, row 4: there is no column price", "HatcheryInfo.json, row 5: the key a is that of row 1",
          "HatcheryInfo.json, row 5: price: nothing costs that", "HatcheryInfo.json, row 6: there is no key"})
        EXPECT_TRUE(engine::Log::contains(fault)) << fault;
    // Text that cannot be parsed, or that is no list of rows, counts as a single fault.
    EXPECT_EQ(checkTable(*table, "[{]", look), 1);
    EXPECT_EQ(checkTable(*table, "{}", look), 1);
}
