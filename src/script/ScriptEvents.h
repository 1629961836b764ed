#pragma once
#include "script/shapes.h"

#include <typeinfo>

// The events that scripts raise and hear: the game's, as they are declared, and names that only scripts use.
struct ScriptEvents {
    struct Known {
        std::function<void(const ScriptArgs& given)> raise;
        std::function<void(ScriptListener& listener)> listen;
        const std::type_info* carried;
    };
    template <class... T> static void enter(EventOf<T...> event) {
        static_assert((shapes::isKnown<T> && ...),
                      "what an event carries belongs into messages.h, or is included here");
        Known known{[event](const ScriptArgs& given) {
                        std::apply([event](const T&... values) { SendEvent(event, values...); }, carried<T...>(given));
                    },
                    [event](ScriptListener& listener) {
                        listener.addEvent(event, [event, to = &listener](const T&... values) {
                            to->run(shown(event.name, {toScript(values)...}));
                        });
                    },
                    &typeid(event)};
        enter(event.name, std::move(known));
    }
    static const std::map<std::string_view, Known>& all();
    // Whoever takes a controller's place does itself what it hears of its own feature: the game doesn't send that as
    // well.
    static bool isTaken(Event event, std::string_view feature);
    static void endSession();

    // Events whose values are one record to scripts, with the names of its fields.
    static std::map<std::string_view, std::vector<std::string>>& records();

    // EventControl, and the functions that every script knows.
    static void define();

private:
    static void enter(std::string_view name, Known known);
    static ScriptArgs shown(std::string_view name, ScriptArgs values);
    // A list stands for the values in it. Where one list is all that the event carries, it may stand alone.
    template <class... T> static std::tuple<T...> carried(const ScriptArgs& given) {
        ScriptList* list = given.size() == 1 ? shapes::listOf(given[0]) : nullptr;
        if constexpr (sizeof...(T) == 1 && (shapes::isVector<T> && ...)) {
            bool isWrapped = list && list->items.size() == 1 && shapes::listOf(list->items[0]);
            if (list && !isWrapped) return takenFrom<false, T...>(given);
        }
        return takenFrom<false, T...>(list ? list->items : given);
    }
};

// An event that only scripts hear is a row in the file that raises it:
//   const ScriptEvent<int32_t> r_zhenbao("r_zhenbao");  ...  SendEvent(r_zhenbao, part);
template <class... T> struct ScriptEvent : EventOf<T...> {
    explicit ScriptEvent(std::string_view name) : EventOf<T...>{{name}} { ScriptEvents::enter<T...>(*this); }
};

// The game raises these with several values, which are the fields of one record to scripts:
//   const ScriptRecord claim({"send_hdawarddata"}, {"hid", "index", "ptype"});
struct ScriptRecord {
    ScriptRecord(std::initializer_list<std::string_view> events, const std::vector<std::string>& fields) {
        for (std::string_view event : events) ScriptEvents::records()[event] = fields;
    }
};
