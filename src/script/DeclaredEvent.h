#pragma once
#include "script/ScriptEvents.h"

namespace shapes {
template <class T> inline constexpr bool isWhole = isKnown<T>;
template <class T> inline constexpr bool isWhole<std::vector<T>> = isKnown<T>;
}  // namespace shapes

// The build writes one for each event of a folder's events.h, with its place there. A second folder that names it ends
// the game at its start.
struct DeclaredEvent {
    template <class... T> DeclaredEvent(EventOf<T...> event, std::string_view place) {
        static_assert((shapes::isWhole<T> && ...), "what an event carries stands in a header");
        enter(event.name, place);
        ScriptEvents::enter(event);
    }

private:
    static void enter(std::string_view name, std::string_view place);
};
