#pragma once
#include "config/GlobalConfig.h"

#include <utility>

// A value that is only valid today, such as how often the player has done something. When it is read for the first time
// on another day, it is reset to its initial value, so no code has to reset it at midnight. The client also asks the
// server for the new values at midnight, see MainControl::zeroClear.
template <class T> class Today {
public:
    T& operator*() { return ofToday(); }
    const T& operator*() const { return ofToday(); }
    T* operator->() { return &ofToday(); }
    const T* operator->() const { return &ofToday(); }

private:
    T& ofToday() const {
        int32_t today = GlobalConfig::date();
        if (date_ != today) {
            date_ = today;
            value_ = T();
        }
        return value_;
    }

    mutable T value_{};
    mutable int32_t date_ = 0;
};
