#include "Shared.h"

#include "net/messages.h"
#include "Server.h"

namespace demo {

// A second later each client hears what time it is, and behind that what it orders is about what stands there now. Each
// second of changes has a timer of its own, or players who are always at it would put it off for all others.
static void tellTime(const Server& server, int32_t) {
    server.accounts.eachRole([](const Role& role) {
        if (role.gate) role.gate->send(Message{{heartbeatAnswer.id, 0, role.server.seconds()}});
    });
}

void Changes::note(const Role& by) {
    second_ = by.server.seconds();
    by_ = by.record.id;
    by.server.after(1000, second_, tellTime);
}

bool Changes::isSeenBy(const Role& role) const {
    return !second_ || by_ == role.record.id || (role.gate && role.gate->seen > second_);
}

void Changes::mustBeSeenBy(const Role& role) const {
    constexpr int32_t hasChanged = -2360;
    if (!isSeenBy(role)) throw Refused{hasChanged};
}

}  // namespace demo
