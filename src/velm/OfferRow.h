#pragma once
#include "base/lists.h"
#include "script/shapes.h"
#include "velm/UIBase3D.h"

#include <functional>
#include <typeindex>
#include <unordered_map>

// A row of the game's lists, for the lists of a package: list.itemRender = "FriendList". Their records have the same
// fields as the game's. Where they know other ones, a function makes the game's record of theirs.
//   const OfferRow<FriendList> friendRow;
//   const OfferRow<DungeonRow> dungeonRow([](const Value& told) { return DupVo(told.i("id")); });
struct OfferedRows {
    struct Row {
        const Arg::Type* record;
        std::function<std::shared_ptr<void>(const Value& told)> make;
        void (*fill)(UIBase3D& row, const void* record);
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
// What its dataSource() takes.
template <class Row, class Record> std::remove_cvref_t<Record> recordOf(void (Row::*)(Record));
template <class Row, class Record = decltype(recordOf(&Row::dataSource))> struct OfferRow {
    OfferRow()
        : OfferRow([](const Value& told) {
              Record record{};
              read(shown(told), record);
              if constexpr (std::is_constructible_v<std::weak_ptr<const void>, Record>)
                  if (!record) throw ScriptError("a row is for something that isn't there");
              return record;
          }) {}
    explicit OfferRow(Record (*make)(const Value& told)) {
        OfferedRows::all()[typeid(Row)] = {&Arg::of<Record>,
                                           [make](const Value& told) { return std::make_shared<Record>(make(told)); },
                                           [](UIBase3D& row, const void* record) {
                                               static_cast<Row&>(row).dataSource(*static_cast<const Record*>(record));
                                           }};
    }

private:
    // What is null in a record isn't missing.
    static ScriptValue shown(const Value& told) {
        if (told.fields().empty()) return fromValue(told);
        auto record = std::make_shared<ScriptMap>();
        for (const Value::Field& field : told.fields()) record->set(field.key.s(), fromValue(field.value));
        return ScriptValue(std::move(record));
    }
    template <class T> static void read(const ScriptValue& told, T& record) { record = fromScript<T>(told); }
    // Whoever stands in a ranking has his "index" among the other fields.
    template <class T> static void read(const ScriptValue& told, Numbered<T>& record) {
        record = {fromScript<int32_t>(told.get("index")), fromScript<T>(told)};
    }
};
