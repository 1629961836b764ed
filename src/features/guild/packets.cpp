// Red packets with experience that members give to their guild. No window shows them yet, only scripts can.
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "net/ScriptRows.h"
#include "script/registry.h"

namespace {

struct ExpPackets : BaseControl {
    ExpPackets() {
        addEvent(Events::zeroclear_event, [this] {
            constexpr int32_t onlyAsk = 0;  // gives no packet
            if (myself().familyId) con.Send(askExpPackets, onlyAsk);
        });
        reply(askExpPackets, [](const ExpPacketState& state) {
            if (state.state) SendEvent(Events::r_jinghongbao);
            else SendEvent(Events::r_sendjinghongbao, std::vector{state.first, state.second, state.third});
        });
    }
};
const Controller<ExpPackets> expPackets;

// For scripts.
// The value is the size of the packet that the player gives. With 0 the event only asks for the state of the packets.
const ScriptCommand giveEvent("s_sendjinghongbao", askExpPackets);

}  // namespace
