#pragma once
#include "base/owner.h"
#include "base/value.h"

// The treasure of a temple. While its boss is dead the chest stands open, and gives one of eight prizes several times a
// day.
class XiuluoChest : public Owner {
public:
    XiuluoChest();

    int32_t xiuluoBaozang_time = 0;  // when the boss is back, in seconds of the server
    int32_t left() const;            // until then
    bool isOpen() const { return left() > 0; }

    // A row for each time that it can be opened today, with the price; the first one has the prizes as well.
    static const Value& today();
};
