#pragma once
#include "net/Message.h"

#include <cstdint>

// The state of the second password. The server asks for this password before the player does something that can't be
// undone.
struct PassWordState {
    // Clearing: somebody has asked to remove the password, which happens three days later. Locked: the player has
    // entered too many wrong passwords, and can't enter another one for some time.
    enum State : int32_t { Set, Clearing, None, Locked };
    int32_t passWordErrorVal = 0;  // the number of wrong passwords that the player has entered
    int32_t state = Set;
    int32_t time = -1;  // the time at which the state Clearing or Locked ends, in seconds

    bool hasEnd() const { return state == Clearing || state == Locked; }
    template <class Stream> void body(Stream& s) {
        s(passWordErrorVal, state);
        if (hasEnd()) s(time);
    }
};
inline constexpr Push<void(PassWordState)> secondPasswordState{503413};

inline constexpr Command<void(std::string hash)> setSecondPassword{103410};
inline constexpr Command<void(std::string hash)> enterSecondPassword{103411};
inline constexpr Command<void()> keepSecondPassword{103412};  // cancels the request to clear the password
inline constexpr Command<void()> clearSecondPassword{103414};
inline constexpr Push<void()> secondPasswordNeeded{800254};  // a command has been refused until the password is entered
