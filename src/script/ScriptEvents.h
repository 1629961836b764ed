#pragma once
#include "script/shapes.h"

#include <typeinfo>

// Lets scripts raise events and listen to them. These are the declared events of the game, and events that only scripts
// know.
struct ScriptEvents {
    // An event of the game.
    struct Known {
        std::function<void(const ScriptArgs& given)> raise;
        std::function<void(ScriptListener& listener)> listen;
        const std::type_info* carried;  // the type EventOf<...>, which tells the types of the values
    };
    template <class... T> static void enter(EventOf<T...> event) {
        static_assert((shapes::isKnown<T> && ...),
                      "declare the types of an event's values in messages.h, or include their header here");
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
    // Whether a script's class replaces the controller of `feature` and listens to `event`. Then the script sends the
    // event's command to the server, and the game must not send it as well.
    static bool isTaken(Event event, std::string_view feature);
    static void endSession();

    // The fields of each ScriptRecord below, by the name of the event.
    static std::map<std::string_view, std::vector<std::string>>& records();

    // Defines the class EventControl and the global functions SendEvent, addEvent and removeEvent for scripts.
    static void define();

private:
    static void enter(std::string_view name, Known known);
    // Converts the values of an event into the arguments for scripts, see ScriptRecord and ScriptDetails.
    static ScriptArgs shown(std::string_view name, ScriptArgs values);
    // Converts the arguments of a script's SendEvent into the event's values. The script can give the values one by
    // one, or all of them in one list. If the event's only value is a list, the script can give this list itself, or a
    // list that contains it.
    template <class... T> static std::tuple<T...> carried(const ScriptArgs& given) {
        ScriptList* list = given.size() == 1 ? shapes::listOf(given[0]) : nullptr;
        if constexpr (sizeof...(T) == 1 && (shapes::isVector<T> && ...)) {
            bool isWrapped = list && list->items.size() == 1 && shapes::listOf(list->items[0]);
            if (list && !isWrapped) return takenFrom<false, T...>(given);
        }
        return takenFrom<false, T...>(list ? list->items : given);
    }
};

// Declares an event that the game raises and only scripts listen to. It is declared in the file that raises it:
//   const ScriptEvent<int32_t> r_zhenbao("r_zhenbao");  ...  SendEvent(r_zhenbao, part);
template <class... T> struct ScriptEvent : EventOf<T...> {
    explicit ScriptEvent(std::string_view name) : EventOf<T...>{{name}} { ScriptEvents::enter<T...>(*this); }
};

// Scripts get the values of these events as the fields of one record, while the game raises them with separate values:
//   const ScriptRecord claim({"send_hdawarddata"}, {"hid", "index", "ptype"});
struct ScriptRecord {
    ScriptRecord(std::initializer_list<std::string_view> events, const std::vector<std::string>& fields) {
        for (std::string_view event : events) ScriptEvents::records()[event] = fields;
    }
};
