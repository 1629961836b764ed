#pragma once
#include "base/name.h"

#include <stdexcept>
#include <string>

// Somebody who may not be there. Whoever uses him without having looked fails, and the next border stops that: one
// command, one timer, one listener, and everybody else plays on.
template <class T> class Maybe {
public:
    Maybe(T* who = nullptr) : who_(who) {}  // NOLINT

    operator T*() const { return who_; }  // NOLINT
    T& operator*() const {
        if (!who_) throw std::runtime_error("no " + std::string(className<T>()) + " is there");
        return *who_;
    }
    T* operator->() const { return &**this; }

private:
    T* who_;
};
