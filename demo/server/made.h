#pragma once
#include "base/Dead.h"

namespace demo {

// This object is never destroyed, because static objects still release others while the program ends.
inline Dead& dead = *new Dead;

// Creates an object whose functions can safely release its last reference, for example a monster that removes itself
// from its scene. Then the object can't be found any more, but it is only deleted after the present command or timer
// has ended. It is used for scenes, the things in them, characters and guilds' fights.
template <class T, class... A> std::shared_ptr<T> made(A&&... a) {
    return {new T(std::forward<A>(a)...), [](T* object) { dead.add(object); }};
}

}  // namespace demo
