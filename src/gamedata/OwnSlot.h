#pragma once
#include "base/bytes.h"

#include <memory>

struct DragVO;
struct PropsVO;

// The slot of an item of the player, as a parameter of a command to the server. The server gets only the number of the
// slot. But the item may not lie there any more when the command is sent: another item may have taken its place, the
// bag may be being sorted, or an earlier command may use the item up. Then an empty slot is sent instead, so that the
// server refuses the command and no other item is used by mistake.
class OwnSlot {
public:
    OwnSlot() = default;
    // Implicit, so that an item can be passed wherever a command needs a slot.
    OwnSlot(const DragVO& item);  // NOLINT
    // Creates a slot from its number, for the item that lies there now. The number can also be that of a whole
    // container.
    explicit OwnSlot(int32_t usual);

    // Returns a copy for a command that uses only `count` items of the stack.
    OwnSlot of(int64_t count) const;
    int64_t count() const { return count_; }

    // Returns the item. If it doesn't lie in its slot any more, the result is null and the player gets a message.
    std::shared_ptr<PropsVO> find() const;

    void body(Reader& s) { s(told); }
    void body(Writer& s) const;

    // The number of the slot as it is sent. In the zombies' siege it differs from the usual one, see usualSlot().
    int32_t told = 0;

private:
    bool isKnown() const;

    int32_t cid_ = 0;    // the kind of the item
    int32_t order_ = 0;  // ItemDataManager::order at the time when this object was created
    int64_t count_ = 0;
};
