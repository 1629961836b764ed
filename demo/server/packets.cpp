// Red packets of the codex: monsters drop them, and so many can be opened a day.
#include "Bag.h"
#include "Deeds.h"
#include "features/goals/codex/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace packets {

using namespace demo;

constexpr int32_t codexPackets = 2032, notYet = -3703;

struct Packets {
    static constexpr const char* saved = "codexpackets";
    int32_t kills = 0, waiting = 0, opened = 0, day = 0;
};
Packets& packetsOf(Role& role) {
    auto& packets = role.get<Packets>();
    if (role.server.updateDay(packets.day)) packets.opened = 0;
    return packets;
}
int32_t limit() { return table("activity_info")[codexPackets].i("total_cnt_limit"); }

const OnDeed found([](Role& role, Deed deed, int32_t, int32_t) {
    constexpr int32_t every = 15, most = 10;
    Packets& packets = packetsOf(role);
    if (deed == Deed::Killed && ++packets.kills % every == 0 && packets.waiting < most)
        role.send(packetsWait, ++packets.waiting);
    if (deed == Deed::Returned) role.send(packetsWait, packets.waiting);
});

const OnSpecial opened(XinHuoDongGanS::PacketsOpened, [](Role& role) { return packetsOf(role).opened; });
const OnActivity codex(
    codexPackets,
    [](Role&) {
        return XinHuoDong{codexPackets, {}, {}};  // who has some is told by itself
    },
    [](Role& role, int32_t) {
        Packets& packets = packetsOf(role);
        if (packets.waiting <= 0 || packets.opened >= limit()) throw Refused{notYet};
        if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
        const Value& items = table("other_activity")[codexPackets][0]["special_condition"];
        int32_t cid = items[pick(items.size())].i();
        --packets.waiting;
        ++packets.opened;
        role.get<Bag>().give(cid, 1, Came::Reward);
        role.send(codexItemCame, cid);
    });

}  // namespace packets
