#include "gamedata/Definitions.h"

#include "base/amf.h"
#include "base/calendar.h"
#include "base/compress.h"
#include "base/lists.h"
#include "base/Log.h"
#include "base/number.h"
#include "gamedata/reading.h"

#include <limits>
#include <map>

namespace {

Value tables;
std::map<std::string, std::function<void()>> changes;  // see beforeReading() in reading.h

// The id of a row as a number. Names that aren't numbers come last.
double idOf(const Value::Field& row) { return toNumber(row.name(), std::numeric_limits<double>::infinity()); }

// Whether the rows are sorted by their ids, and also the rows of the tables in them.
bool isSorted(const Value& rows) {
    return std::ranges::is_sorted(rows.fields(), {}, idOf) &&
           !any(rows.fields(), [](const Value::Field& row) { return !isSorted(row.value); });
}

// Sorts the rows of a table by their ids, because windows show them in this order. In the file they can have any order.
Value sortedById(const Value& rows) {
    if (isSorted(rows)) return rows;
    std::vector<Value::Field> sorted;
    for (const Value::Field& row : rows.fields()) sorted.emplace_back(row.key, sortedById(row.value));
    sortBy(sorted, idOf);
    return sorted;
}

// Adds rows to a table. If `rows` is a list, the ids of the rows are their indices.
void addTable(std::string_view name, const Value& rows) {
    if (!rows.size()) return;
    if (rows.kind() == Value::Object && tables[name].isNull()) return tables.set(name, rows);
    Value merged = tables[name];
    tables.erase(name);  // otherwise merged.set() would copy the whole table, because `tables` would share it
    for (const Value::Field& row : rows.fields()) merged.set(row.name(), row.value);
    for (size_t i = 0; i < rows.items().size(); ++i) merged.set(std::to_string(i), rows.items()[i]);
    tables.set(name, sortedById(merged));
}

std::string versionText(int64_t time, const std::string& label) {
    Calendar date(time);
    char text[64];
    std::snprintf(text, sizeof text, "%d-%d-%d %d:%02d:%02d", date.year, date.month, date.day, date.hours, date.minutes,
                  date.seconds);
    return label.empty() ? text : text + (" " + label);
}

}  // namespace

const Value& table(std::string_view name) {
    makeChanges();
    return tables[name];
}

void beforeReading(const std::string& name, std::function<void()> change) {
    changes.try_emplace(name, std::move(change));
}
void makeChanges() {
    if (changes.empty()) return;
    for (const auto& [name, change] : std::exchange(changes, {})) change();
}

bool Definitions::onResCompleteHandlerOBJ(const std::string& bytes) {
    auto file = readTables(bytes);
    if (file) addTables(*file);
    return file.has_value();
}

std::optional<Value> readTables(std::string_view bytes) {
    auto inflated = inflate(bytes, Deflate::Raw);  // empty when the file isn't compressed
    auto file = readAmf(inflated ? *inflated : bytes);
    bool hasRows = file && any(file->fields(), [](const Value::Field& table) { return table.value.size() > 0; });
    return hasRows ? std::optional(sortedById(*file)) : std::nullopt;
}

void addTables(const Value& file) {
    for (const Value::Field& table : file.fields()) addTable(table.name(), table.value);
    if (auto time = static_cast<int64_t>(file.d("timeStamp"))) {
        Definitions::v = versionText(time, file.s("_name"));
        Log::log("res生成时间", Definitions::v);
    }
}

void replaceTable(std::string_view name, Value rows) {
    static std::vector<Value> earlier;  // kept, because windows may hold references to their rows
    earlier.push_back(tables[name]);
    tables.set(name, std::move(rows));
}

const Value& Definitions::getTask(int32_t id) {
    constexpr const char* names[] = {"",       "t_truck",   "t_branch", "t_routine", "t_client",
                                     "t_loop", "t_zhixian", "t_escort", "t_xx",      "new_client_tafang"};
    size_t firstDigit = static_cast<size_t>(std::max(id, 0)) / 100000000;
    if (firstDigit >= std::size(names)) firstDigit = 0;
    return table(names[firstDigit])[id];
}
