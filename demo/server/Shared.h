#pragma once
#include "saved.h"

namespace demo {

class Role;

// Remembers when a value was changed that several players can change, and by whom.
class Changes {
public:
    // Whether the player's client can have shown the latest change. This is true if he has made it himself, or if his
    // client has got a later time of the server.
    bool isSeenBy(const Role& role) const;
    // Throws Refused{} if the client can't have shown the latest change, because the player's command may be based on
    // the previous value. He is told that it was changed.
    void mustBeSeenBy(const Role& role) const;

protected:
    void note(const Role& by);

private:
    int32_t second_ = 0;  // the time of the change. 0 for none
    int64_t by_ = 0;      // the id of the player
};

// A value that several players can change: guild.lvl.by(role) = 2. It can only be changed through by(), which stores
// who has done it. The file of accounts contains only the value.
template <class T> class Shared : public Changes {
public:
    Shared() = default;
    Shared(T begins) : value_(std::move(begins)) {}  // implicit, because no player has seen a previous value

    T& by(const Role& role) {
        note(role);
        return value_;
    }
    const T& operator*() const { return value_; }
    const T* operator->() const { return &value_; }

    friend Value toRow(const Shared& kept) { return toRow(kept.value_); }
    friend void fromRow(const Value& row, Shared& kept) { fromRow(row, kept.value_); }

private:
    T value_{};
};

}  // namespace demo
