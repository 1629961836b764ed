#pragma once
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
        OfferedRows::all()[typeid(Row)] = [](UIBase3D& row, const Value& record) {
            ScriptValue given = fromValue(record);
            if constexpr (shapes::Record<Record>)  // what they leave out is as in the struct
                for (ScriptValue usual = toScript(Record()); const std::string& name : shapes::fieldNames<Record>())
                    if (given.object() && given.get(name).isUndefined()) given.object()->set(name, usual.get(name));
            static_cast<Row&>(row).dataSource(fromScript<Record>(given));
        };
    }
};
