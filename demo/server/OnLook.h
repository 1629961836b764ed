#pragma once
#include "base/Rows.h"
#include "features/social/looking/messages.h"
#include "Role.h"

namespace demo {

// What a player sees who looks at another one, beside the equipment itself.
struct OnLook : ManyRows<OnLook, void (*)(Role& other, LookedAt& seen)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
