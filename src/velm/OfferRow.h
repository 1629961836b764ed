#pragma once
#include "base/lists.h"
#include "script/shapes.h"
#include "velm/UIBase3D.h"

#include <typeindex>
#include <unordered_map>

// A row of the game's lists, for the lists of a package: list.itemRender = "FriendList". Their records have the same
// fields as the game's.
//   const OfferRow<FriendList, FriendVO> friendRow;
struct OfferedRows {
    using Fill = void (*)(UIBase3D& row, const Value& record);
    static std::unordered_map<std::type_index, Fill>& all() {
        static std::unordered_map<std::type_index, Fill> rows;
        return rows;
    }
};
template <class Row, class Record> struct OfferRow {
    OfferRow() {
        OfferedRows::all()[typeid(Row)] = [](UIBase3D& row, const Value& told) {
            Record record{};
            read(shown(told), record);
            static_cast<Row&>(row).dataSource(record);
        };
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
