#pragma once
#include "config/GlobalConfig.h"

#include <utility>

// What counts for a day, such as how often something was done. On another day it is as if nobody had told of it yet,
// whoever has heard of midnight and whoever hasn't. The server is asked anew then: see MainControl::zeroClear.
template <class T> class Today {
public:
    T& operator*() { return ofToday(); }
    const T& operator*() const { return ofToday(); }
    T* operator->() { return &ofToday(); }
    const T* operator->() const { return &ofToday(); }

private:
    T& ofToday() const {
        if (int32_t now = GlobalConfig::date(); date_ != now) {
            date_ = now;
            value_ = T();
        }
        return value_;
    }

    mutable T value_{};
    mutable int32_t date_ = 0;
};
