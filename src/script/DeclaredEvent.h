#pragma once
#include "script/ScriptEvents.h"

namespace shapes {
template <class T> inline constexpr bool isWhole = isKnown<T>;
template <class T> inline constexpr bool isWhole<std::vector<T>> = isKnown<T>;
}  // namespace shapes

// Makes an event known to scripts. The build generates one DeclaredEvent for each event in an `events.h`, with the file
// and line as `place`. If two folders declare an event of the same name, the game ends at its start with an error.
struct DeclaredEvent {
    template <class... T> DeclaredEvent(EventOf<T...> event, std::string_view place) {
        static_assert((shapes::isWhole<T> && ...), "declare the types of an event's values in a header");
        enter(event.name, place);
        ScriptEvents::enter(event);
    }

private:
    static void enter(std::string_view name, std::string_view place);
};
