// Red packets of experience that members give to their guild. Nobody shows them yet.
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "script/registry.h"

namespace {

struct ExpPackets : BaseControl {
    ExpPackets() {
        request(Events::s_sendjinghongbao, 100578);
        addEvent(Events::zeroclear_event, [] {
            if (myself().familyId) SendEvent(Events::s_sendjinghongbao, 0);
        });
        reply(500578, [](const ExpPacketState& state) {
            if (state.state) SendEvent(Events::r_jinghongbao);
            else SendEvent(Events::r_sendjinghongbao, state);
        });
    }
};
const Controller<ExpPackets> expPackets;

}  // namespace
