/*
 * Describes a message that carries its seconds only when the state is Begins.
 */
#pragma once
#include <cstdint>

struct Invincibility {  // 801112
    enum State { Begins, Ends, Fails };
    int32_t state = Begins, seconds = 0;  // left, when it begins
    template <class S> void body(S& s) {
        s(state);
        if (state == Begins) s(seconds);
    }
};
