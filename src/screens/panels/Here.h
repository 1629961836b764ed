#pragma once
#include "base/owner.h"
#include "screens/panels/room.h"

// What belongs to one stay in a scene: the scores of a battle, or what the player has chosen for this place. The next
// scene begins without it, and over a lost line it stays.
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
