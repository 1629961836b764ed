// Red packets of experience that members give to their guild. Nobody shows them yet.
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
            if (myself().familyId) con.Send(askExpPackets, 0);  // asks how they stand
        });
        reply(askExpPackets, [](const ExpPacketState& state) {
            if (state.state) SendEvent(Events::r_jinghongbao);
            else SendEvent(Events::r_sendjinghongbao, std::vector{state.first, state.second, state.third});
        });
    }
};
const Controller<ExpPackets> expPackets;

// For scripts.
const ScriptCommand giveEvent("s_sendjinghongbao", askExpPackets);  // how large, or 0: asks how they stand

}  // namespace
