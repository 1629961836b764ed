#pragma once
#include "base/bytes.h"

#include <memory>

struct DragVO;
struct PropsVO;

// One of the player's things in what goes out. Who sends it names the thing that he means, never a bare slot: when
// something else lies there by then, or nobody knows (his things are getting another order, or an order before takes
// all that lay there), a place is named where nothing lies, and the server refuses. In the siege slots have other
// numbers, see usualSlot().
class OwnSlot {
public:
    OwnSlot() = default;
    OwnSlot(const DragVO& item);      // NOLINT: so that nobody has to think of it
    explicit OwnSlot(int32_t usual);  // a container, or whatever lies there now

    // The same thing, of which only so many go.
    OwnSlot of(int64_t count) const;
    int64_t count() const { return count_; }

    // Nothing when it is gone, which the player is told.
    std::shared_ptr<PropsVO> find() const;

    void body(Reader& s) { s(told); }
    void body(Writer& s) const;

    int32_t told = 0;

private:
    bool isKnown() const;

    int32_t cid_ = 0, order_ = 0;
    int64_t count_ = 0;
};
