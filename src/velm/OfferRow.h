#pragma once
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
    using Fill = std::function<void(UIBase3D& row, const Value& record)>;
    static std::unordered_map<std::type_index, Fill>& all() {
        static std::unordered_map<std::type_index, Fill> rows;
        return rows;
    }
};
// What its dataSource() takes.
template <class Row, class Record> std::remove_cvref_t<Record> recordOf(void (Row::*)(Record));
template <class Row, class Record = decltype(recordOf(&Row::dataSource))> struct OfferRow {
    OfferRow() : OfferRow([](const Value& told) { return fromScript<Record>(fromValue(told)); }) {}
    explicit OfferRow(Record (*make)(const Value& told)) {
        OfferedRows::all()[typeid(Row)] = [make](UIBase3D& row, const Value& told) {
            static_cast<Row&>(row).dataSource(make(told));
        };
    }
};
