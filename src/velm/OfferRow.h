#pragma once
#include "base/lists.h"
#include "script/shapes.h"
#include "velm/UIBase3D.h"

#include <functional>
#include <typeindex>
#include <unordered_map>

// Lets the lists of a package's scripts use a row class of the game: list.itemRender = "FriendList". A script's record
// is an object with the same fields as the game's record. Where scripts have other fields, a function converts the
// record:
//   const OfferRow<FriendList> friendRow;
//   const OfferRow<DungeonRow> dungeonRow([](const Value& record) { return DupVo(record.i("id")); });

// All row classes that scripts can use, by their C++ type.
struct OfferedRows {
    struct Row {
        const Arg::Type* record;                                               // the type of the game's record
        std::function<std::shared_ptr<void>(const Value& scriptRecord)> make;  // converts a script's record to it
        void (*fill)(UIBase3D& row, const void* record);                       // shows the game's record in a row
    };
    static std::unordered_map<std::type_index, Row>& all() {
        static std::unordered_map<std::type_index, Row> rows;
        return rows;
    }
    static const Row* of(const UIBase3D& row) {
        auto found = all().find(typeid(row));
        return found == all().end() ? nullptr : &found->second;
    }
};
// The type of the record that a row's dataSource() takes.
template <class Row, class Record> std::remove_cvref_t<Record> recordOf(void (Row::*)(Record));
template <class Row, class Record = decltype(recordOf(&Row::dataSource))> struct OfferRow {
    OfferRow() : OfferRow(&convert) {}
    explicit OfferRow(Record (*make)(const Value& scriptRecord)) {
        OfferedRows::all()[typeid(Row)] = {
            &Arg::of<Record>,
            [make](const Value& scriptRecord) { return std::make_shared<Record>(make(scriptRecord)); },
            [](UIBase3D& row, const void* record) {
                static_cast<Row&>(row).dataSource(*static_cast<const Record*>(record));
            }};
    }

private:
    // Converts a script's record by the names of its fields.
    static Record convert(const Value& scriptRecord) {
        Record record{};
        read(withNullFields(scriptRecord), record);
        if constexpr (std::is_constructible_v<std::weak_ptr<const void>, Record>)
            if (!record) throw ScriptError("a row is for something that isn't there");
        return record;
    }
    // Returns the record as a script object that also has the fields whose value is null. Reading a missing field would
    // be an error.
    static ScriptValue withNullFields(const Value& scriptRecord) {
        if (scriptRecord.fields().empty()) return fromValue(scriptRecord);
        auto record = std::make_shared<ScriptMap>();
        for (const Value::Field& field : scriptRecord.fields()) record->set(field.key.s(), fromValue(field.value));
        return ScriptValue(std::move(record));
    }
    template <class T> static void read(const ScriptValue& object, T& record) { record = fromScript<T>(object); }
    // In rankings a script's record has the rank as a field "index" beside the other fields.
    template <class T> static void read(const ScriptValue& object, Numbered<T>& record) {
        record = {fromScript<int32_t>(object.get("index")), fromScript<T>(object)};
    }
};
