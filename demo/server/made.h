#pragma once
#include "base/Dead.h"

namespace demo {

inline Dead& dead = *new Dead;  // outlives the statics, which let go as the program ends

// Nothing dies while it runs: what a scene, a character or a guild lets go of can't be found any more, and is deleted
// when the command or the timer is over. So no method holds the one that it belongs to.
template <class T, class... A> std::shared_ptr<T> made(A&&... a) {
    return {new T(std::forward<A>(a)...), [](T* one) { dead.add(one); }};
}

}  // namespace demo
