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

// What the same code reads, or one of several columns.
constexpr std::string_view alike[] = {
    "t_truck t_branch t_routine t_client t_loop t_zhixian t_escort t_xx new_client_tafang",
    "other_activity sign_in recharge_everyday backstage_award_info",
    "tongguan wk_tongguan kf_tongguan",
    "back_yaoqianshu back_nvshen",
    "back_gaosheng back_baozang",
    "level_suit equiplvl_suit herolvl_suit shenlu_ex",
};
constexpr std::string_view either[] = {"sub_item item_id", "sub_num item_num", "uselvl lvl"};
// Packages may have these for their scripts, and of sets only some bring a skill.
constexpr std::string_view rare = "data hudun hunzhu item_exp off randnum shadow way xuefu skill_id";

bool isIn(std::string_view list, std::string_view word) {
    for (std::string_view one : split(list, ' '))
        if (one == word) return true;
    return false;
}
std::string_view listOf(std::span<const std::string_view> lists, std::string_view word) {
    for (std::string_view list : lists)
        if (isIn(list, word)) return list;
    return word;
}
bool isNumber(std::string_view name) { return name.find_first_not_of("-0123456789") == name.npos; }

// What the rows of a table have, or the objects in them. Numbers are ids or places, and all have the same.
struct Row {
    explicit Row(std::string path) : path(std::move(path)) {}
    void name(const Value& fields) {
        isNamed |= fields.kind() == Value::Object;
        for (const Value::Field& field : fields.fields()) add(field.name()).name(field.value);
    }
    Row& add(std::string_view field) {
        std::string name(isNumber(field) ? "*" : field);
        return inner.try_emplace(name, path + "." + name).first->second;
    }
    Row* find(std::string_view field) {
        auto known = inner.find(field);
        if (known == inner.end()) known = inner.find("*");
        return known == inner.end() ? nullptr : &known->second;
    }

    std::string path;
    bool isNamed = false;  // in "fields": else it has what any of its kind has
    std::map<std::string, Row, std::less<>> inner;
};

std::map<std::string_view, Row> tables;            // by those that are alike
std::unordered_map<const void*, const Row*> rows;  // by the places of their fields
std::vector<Value> watched;                        // their rows, so that nothing else comes to lie there
const std::thread::id player = std::this_thread::get_id();

void enter(const Value& value, Row& row) {
    auto enterInner = [&](std::string_view name, const Value& field) {
        Row* inner = row.isNamed ? row.find(name) : &row.add(name);
        if (inner) enter(field, *inner);
    };
    if (!value.fields().empty()) rows[value.fields().data()] = &row;
    for (const Value::Field& field : value.fields()) enterInner(field.name(), field.value);
    for (const Value& item : value.items()) enterInner("0", item);
}

void hear(const Value& object, std::string_view field) {
    if (isNumber(field) || std::this_thread::get_id() != player) return;
    auto known = rows.find(object.fields().data());
    if (known == rows.end() || isIn(rare, field)) return;
    for (std::string_view name : split(listOf(either, field), ' '))
        if (known->second->inner.contains(name)) return;
    static std::set<std::string> told;
    std::string name = known->second->path + "." + std::string(field);
    if (told.insert(name).second)
        Log::error(name + " is read, and no table has that: is it misspelled, or missing in \"fields\" of demo/data?");
}

}  // namespace fields

void watchFields() {
    using namespace fields;
    static const Value named = parseJson(readFile(inBuild("package/fields.json")).value_or("")).value_or(Value());
    rows.clear();
    watched.clear();
    for (const Value::Field& one : named.fields()) {
        std::string_view kind = listOf(alike, one.name());
        tables.try_emplace(kind, std::string(kind.substr(0, kind.find(' ')))).first->second.name(one.value);
    }
    for (const Value::Field& one : named.fields()) {
        Row& row = tables.at(listOf(alike, one.name()));
        for (const Value::Field& entry : table(one.name()).fields())  // which may be called anything
            if (Row* found = row.isNamed ? row.find(entry.name()) : &row.add("0"))
                enter(watched.emplace_back(entry.value), *found);
    }
    tellMissing = hear;
}
