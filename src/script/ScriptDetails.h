#pragma once
#include "script/ScriptValue.h"

#include <initializer_list>
#include <map>

// Adds fields to the records of an event before scripts get them, such as the name for an id. The game's own listeners
// don't see these fields:
//   const ScriptDetails aims({"Return_NearTeamInfo"}, [](const ScriptArgs& values) {
//       ScriptDetails::each(values[0], [&](ScriptObject& team, int place) { team.set("mname", ...); });
//   });
struct ScriptDetails {
    using Add = void (*)(const ScriptArgs& values);
    ScriptDetails(std::initializer_list<std::string_view> events, Add add) {
        for (std::string_view event : events) all()[event] = add;
    }
    static std::map<std::string_view, Add>& all();

    // Calls `f` with each record of a list and its index. If `records` is a single record, calls `f` with this one.
    template <class F> static void each(const ScriptValue& records, F f) {
        auto callWith = [&](const ScriptValue& record, size_t index) {
            if (record.object()) f(*record.object(), static_cast<int>(index));
        };
        auto* list = dynamic_cast<ScriptList*>(records.object());
        if (!list) return callWith(records, 0);
        for (size_t i = 0; i < list->items.size(); ++i) callWith(list->items[i], i);
    }
};
