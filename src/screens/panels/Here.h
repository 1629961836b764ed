#pragma once
#include "base/owner.h"
#include "screens/panels/room.h"

// A value that is reset when the player leaves the scene, such as the scores of a battle. A lost connection doesn't
// reset it.
template <class T> class Here : public Owner {
public:
    Here() {
        sceneLeft().add(then([this] { value_ = T(); }));
    }
    T& operator*() { return value_; }
    const T& operator*() const { return value_; }
    T* operator->() { return &value_; }
    const T* operator->() const { return &value_; }

private:
    T value_{};
};
