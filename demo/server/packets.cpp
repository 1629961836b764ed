// The red packets of the codex: killed monsters leave red packets, and the player can open a limited number of them
// each day. Each packet contains one random item.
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

constexpr int32_t codexPackets = 2032;  // the number of the activity

struct Packets {
    static constexpr const char* saved = "codexpackets";
    int32_t kills = 0;
    int32_t waiting = 0;  // packets that were found and not opened yet
    int32_t opened = 0;   // on the day `day`
    int32_t day = 0;
};
Packets& packetsOf(Role& role) {
    auto& packets = role.get<Packets>();
    if (role.server.updateDay(packets.day)) packets.opened = 0;
    return packets;
}
int32_t packetsPerDay() { return table("activity_info")[codexPackets].i("total_cnt_limit"); }

// Every 15th killed monster leaves a packet, as long as fewer than 10 are waiting to be opened. The client is told the
// number of waiting packets when one is found, and when the player enters the game.
const OnDeed found([](Role& role, Deed deed, int32_t, int32_t) {
    constexpr int32_t killsPerPacket = 15, mostWaiting = 10;
    Packets& packets = packetsOf(role);
    if (deed == Deed::Killed) {
        ++packets.kills;
        if (packets.kills % killsPerPacket == 0 && packets.waiting < mostWaiting) {
            ++packets.waiting;
            role.send(packetsWait, packets.waiting);
        }
    }
    if (deed == Deed::Returned) role.send(packetsWait, packets.waiting);
});

const OnSpecial opened(XinHuoDongGanS::PacketsOpened, [](Role& role) { return packetsOf(role).opened; });
// Opens a packet, which gives the player one random item.
void openPacket(Role& role, int32_t) {
    Packets& packets = packetsOf(role);
    if (packets.waiting <= 0 || packets.opened >= packetsPerDay()) throw Refused{Texts::notClaimable};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    const Value& possibleItems = table("other_activity")[codexPackets][0]["special_condition"];
    int32_t cid = possibleItems[pick(possibleItems.size())].i();
    --packets.waiting;
    ++packets.opened;
    role.get<Bag>().give(cid, 1, Came::Reward);
    role.send(codexItemCame, cid);
}
// The activity has no list of rewards: the message packetsWait tells the client how many packets can be opened.
XinHuoDong emptyState(Role&) { return {codexPackets, {}, {}}; }
const OnActivity codex(codexPackets, emptyState, openPacket);

}  // namespace packets
