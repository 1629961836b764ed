#pragma once
#include "base/Rows.h"
#include "features/social/looking/messages.h"
#include "Role.h"

namespace demo {

// Called when a player views another one. The functions add data about their feature to what he sees. The equipment is
// already there.
struct OnLook : ManyRows<OnLook, void (*)(Role& other, LookedAt& seen)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
