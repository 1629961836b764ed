#pragma once
#include "net/Message.h"

#include <cstdint>

// The second password, which the server asks for before what can't be taken back.
struct PassWordState {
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
inline constexpr Push<void(PassWordState)> secondPasswordState{503413};

inline constexpr Command<void(std::string seal)> setSecondPassword{103410};
inline constexpr Command<void(std::string seal)> enterSecondPassword{103411};
inline constexpr Command<void()> keepSecondPassword{103412};
inline constexpr Command<void()> clearSecondPassword{103414};
inline constexpr Push<void()> secondPasswordNeeded{800254};
