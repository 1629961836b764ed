#pragma once
#include "features/social/looking/messages.h"
#include "Role.h"

namespace demo {

// What a player sees who looks at another one, beside the equipment itself.
struct OnLook {
    explicit OnLook(void (*tell)(Role& other, LookedAt& seen)) { all().push_back(tell); }
    static std::vector<void (*)(Role&, LookedAt&)>& all() {
        static std::vector<void (*)(Role&, LookedAt&)> known;
        return known;
    }
};

}  // namespace demo
