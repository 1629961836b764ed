#pragma once
#include "saved.h"

namespace demo {

class Role;

// When somebody has changed something that others may change as well, and who it was.
class Changes {
public:
    // Whether it stands on his screen by now: he has done it, or his client has heard of the server's time since.
    bool isSeenBy(const Role& role) const;
    // What he wants is about what was there before: Refused{} is thrown, and he reads why.
    void mustBeSeenBy(const Role& role) const;

protected:
    void note(const Role& by);

private:
    int32_t second_ = 0;
    int64_t by_ = 0;
};

// What several players change: guild.lvl.by(role) = 2. Nobody can do it without its being noted. In the accounts' file
// it is as if it were a plain T.
template <class T> class Shared : public Changes {
public:
    Shared() = default;
    Shared(T begins) : value_(std::move(begins)) {}  // NOLINT: nobody has seen another one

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
