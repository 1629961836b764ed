#pragma once
#include "base/owner.h"
#include "base/value.h"

// The treasure chest of the temple of asuras. It can be opened while the boss that guards it is dead. The player can
// open it several times a day, and draws one of eight prizes each time.
class XiuluoChest : public Owner {
public:
    XiuluoChest();

    int32_t xiuluoBaozang_time = 0;  // when the boss comes back, in seconds since 1970
    int32_t left() const;            // the seconds until then; 0 while the boss is alive
    bool isOpen() const { return left() > 0; }

    // The rules for today: a row for each opening, with its price. The first row also has the prizes.
    static const Value& today();
};
