#include "Shared.h"

#include "net/messages.h"
#include "Server.h"

namespace demo {

// Sends the server's time to all clients, a second after a change. As soon as a client has got it, it has also got the
// change, so commands of the player are accepted again. The timer has the second of the change as a parameter.
// Otherwise each further change would put the message off.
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
    constexpr int32_t changedMeanwhile = -2360;
    if (!isSeenBy(role)) throw Refused{changedMeanwhile};
}

}  // namespace demo
