#include "Shared.h"

#include "Server.h"

namespace demo {

void Changes::note(const Role& by) { second_ = by.server.seconds(), by_ = by.record.id; }

bool Changes::isSeenBy(const Role& role) const {
    return !second_ || by_ == role.record.id || (role.gate && role.gate->seen > second_);
}

void Changes::mustBeSeenBy(const Role& role) const {
    constexpr int32_t hasChanged = -2360;
    if (!isSeenBy(role)) throw Refused{hasChanged};
}

}  // namespace demo
