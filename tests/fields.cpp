#include "fields.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/missing.h"
#include "base/text.h"
#include "clone.h"
#include "gamedata/Definitions.h"

#include <set>
#include <thread>
#include <unordered_map>

namespace fields {

// Tables that the same code reads. A field that one table of a line has may be missing in the others.
constexpr std::string_view relatedTables[] = {
    "t_truck t_branch t_routine t_client t_loop t_zhixian t_escort t_xx new_client_tafang",
    "other_activity sign_in recharge_everyday backstage_award_info",
    "tongguan wk_tongguan kf_tongguan",
    "back_yaoqianshu back_nvshen",
    "back_gaosheng back_baozang",
    "level_suit equiplvl_suit herolvl_suit shenlu_ex",
};
// Fields with the same meaning. A table has one of them, and the code tries both.
constexpr std::string_view equalFields[] = {"sub_item item_id", "sub_num item_num", "uselvl lvl"};
// Fields that a table needn't have. Most of them are for the scripts of packages.
constexpr std::string_view optionalFields = "data hudun hunzhu item_exp off randnum shadow way xuefu skill_id";

// Whether a list of words, separated by spaces, contains the word.
bool isIn(std::string_view list, std::string_view word) {
    for (std::string_view entry : split(list, ' '))
        if (entry == word) return true;
    return false;
}
// The list that contains the word, or the word itself if no list contains it.
std::string_view listOf(std::span<const std::string_view> lists, std::string_view word) {
    for (std::string_view list : lists)
        if (isIn(list, word)) return list;
    return word;
}
bool isNumber(std::string_view name) { return name.find_first_not_of("-0123456789") == name.npos; }

// The fields that the rows of a table can have, and in turn the fields of objects in these rows. Fields whose names are
// numbers, such as ids, all have the same kind of value and are stored as "*".
struct Row {
    explicit Row(std::string path) : path(std::move(path)) {}
    // Adds the fields that demo/data lists.
    void addListed(const Value& fields) {
        isListed |= fields.kind() == Value::Object;
        for (const Value::Field& field : fields.fields()) add(field.name()).addListed(field.value);
    }
    Row& add(std::string_view field) {
        std::string name(isNumber(field) ? "*" : field);
        return inner.try_emplace(name, path + "." + name).first->second;
    }
    Row* find(std::string_view field) {
        auto found = inner.find(field);
        if (found == inner.end()) found = inner.find("*");
        return found == inner.end() ? nullptr : &found->second;
    }

    std::string path;       // for the log, such as "item.*.limit"
    bool isListed = false;  // demo/data lists the fields; otherwise those count that the tables really have
    std::map<std::string, Row, std::less<>> inner;
};

std::map<std::string_view, Row> tables;  // the keys are names of tables, or entries of `relatedTables`
// Finds the Row for an object that the code reads. The key is the address of the object's fields.
std::unordered_map<const void*, const Row*> rowsByAddress;
std::vector<Value> watchedValues;  // keeps these objects in memory, so that their addresses aren't used for others
const std::thread::id gameThread = std::this_thread::get_id();

// Registers an object or a list, and the objects in it.
void watch(const Value& value, Row& row) {
    auto watchInner = [&](std::string_view name, const Value& field) {
        Row* inner = row.isListed ? row.find(name) : &row.add(name);
        if (inner) watch(field, *inner);
    };
    if (!value.fields().empty()) rowsByAddress[value.fields().data()] = &row;
    for (const Value::Field& field : value.fields()) watchInner(field.name(), field.value);
    for (const Value& item : value.items()) watchInner("0", item);
}

// Called when the code reads a field that the object doesn't have. Logs an error if no row of its table can have it.
void checkMissingField(const Value& object, std::string_view field) {
    if (isNumber(field) || std::this_thread::get_id() != gameThread) return;
    auto found = rowsByAddress.find(object.fields().data());
    if (found == rowsByAddress.end() || isIn(optionalFields, field)) return;
    const Row& row = *found->second;
    for (std::string_view name : split(listOf(equalFields, field), ' '))
        if (row.inner.contains(name)) return;

    static std::set<std::string> reported;
    std::string path = row.path + "." + std::string(field);
    bool isNew = reported.insert(path).second;
    if (isNew)
        Log::error(path + " is read, and no table has that: is it misspelled, or missing in \"fields\" of demo/data?");
}

}  // namespace fields

void watchFields() {
    using namespace fields;
    static const Value listedFields =
        parseJson(readFile(inBuild("package/fields.json")).value_or("")).value_or(Value());
    rowsByAddress.clear();
    watchedValues.clear();
    // Read what demo/data lists for all tables. Related tables share a Row.
    for (const Value::Field& listed : listedFields.fields()) {
        std::string_view key = listOf(relatedTables, listed.name());
        std::string firstName(key.substr(0, key.find(' ')));
        tables.try_emplace(key, firstName).first->second.addListed(listed.value);
    }
    // Register the rows of the tables that the game has loaded.
    for (const Value::Field& listed : listedFields.fields()) {
        Row& row = tables.at(listOf(relatedTables, listed.name()));
        for (const Value::Field& entry : table(listed.name()).fields()) {
            Row* entryRow = row.isListed ? row.find(entry.name()) : &row.add("0");
            if (entryRow) watch(watchedValues.emplace_back(entry.value), *entryRow);
        }
    }
    tellMissing = checkMissingField;  // called whenever the code reads a field that an object doesn't have
}
