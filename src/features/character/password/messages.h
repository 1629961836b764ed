#pragma once
#include <cstdint>

// The second password, which the server asks for before what can't be taken back.
struct PassWordState {  // 503413
    enum State : int32_t { Set, Clearing, None, Locked };
    int32_t passWordErrorVal = 0;  // wrong entries
    int32_t state = Set;
    int32_t time = -1;  // the second in which clearing or being locked ends

    bool hasEnd() const { return state == Clearing || state == Locked; }
    template <class Stream> void body(Stream& s) {
        s(passWordErrorVal, state);
        if (hasEnd()) s(time);
    }
};
