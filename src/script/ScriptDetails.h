#pragma once
#include "script/ScriptValue.h"

#include <initializer_list>
#include <map>

// What the records of an event tell scripts besides their own fields, such as the name behind a number:
//   const ScriptDetails aims({"Return_NearTeamInfo"}, [](const ScriptArgs& values) {
//       ScriptDetails::each(values[0], [&](ScriptObject& team, int place) { team.set("mname", ...); });
//   });
struct ScriptDetails {
    using Add = void (*)(const ScriptArgs& values);
    ScriptDetails(std::initializer_list<std::string_view> events, Add add) {
        for (std::string_view event : events) all()[event] = add;
    }
    static std::map<std::string_view, Add>& all();

    // Of a list each record, and else the only one.
    template <class F> static void each(const ScriptValue& records, F f) {
        auto tell = [&](const ScriptValue& record, size_t place) {
            if (record.object()) f(*record.object(), static_cast<int>(place));
        };
        auto* list = dynamic_cast<ScriptList*>(records.object());
        if (!list) return tell(records, 0);
        for (size_t i = 0; i < list->items.size(); ++i) tell(list->items[i], i);
    }
};
