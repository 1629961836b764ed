#pragma once
#include "base/name.h"

#include <stdexcept>
#include <string>

// A pointer that may be null. Using a null pointer throws an exception instead of crashing the game. The exception ends
// only the command, timer or listener that is being run (see guarded() in report.h).
template <class T> class Maybe {
public:
    Maybe(T* object = nullptr) : object_(object) {}  // NOLINT

    operator T*() const { return object_; }  // NOLINT
    T& operator*() const {
        if (!object_) throw std::runtime_error("no " + std::string(className<T>()) + " is there");
        return *object_;
    }
    T* operator->() const { return &**this; }

private:
    T* object_;
};
