#include "Asked.h"
#include "Bag.h"
#include "features/social/looking/messages.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "Server.h"
#include "session/messages.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace others {

using namespace demo;

constexpr int32_t nobody = -1, nameTaken = -1103;
constexpr int32_t lastPart = 99, places = 11;

// Whoever it is, also while he doesn't play.
const OnCommand look(lookAtPlayer, [](Role& role, int64_t id) {
    auto other = role.server.accounts.findRole(id);
    if (!other) throw Refused{nobody};
    const PlayerRecord& record = other->record;
    LookedAt seen{.id = record.id,
                  .nickname = record.nickname,
                  .faction = record.faction,
                  .gender = record.gender,
                  .zhandou = record.zhandou,
                  .lvl = record.lvl,
                  .familyId = record.familyId,
                  .familyName = record.familyName,
                  .otherJop = record.funArr};
    const Bag& bag = other->get<Bag>();
    for (int32_t part = 1; part <= lastPart; ++part) {
        // Sets count what his first class wears, also while he plays another one.
        int32_t now = bag.placeOf(part), first = bag.placeOf(part, record.funArr.empty() ? 0 : record.funArr[0]);
        if (const ItemRecord* item = bag.inSlot(now)) seen.equips.push_back({*item});
        if (const ItemRecord* item = first == now ? nullptr : bag.inSlot(first)) seen.equips.push_back({*item});
    }
    seen.parts.resize(places);
    for (auto tell : OnLook::all()) tell(*other, seen);
    return seen;
});

const OnCommand rename(Events::s_changname, [](Role& role, const std::string& name) {
    if (!isName(name) || role.server.accounts.findRole(name)) throw Refused{nameTaken};
    role.get<Bag>().spend(ItemConst::Gaiming, 1);
    role.record.nickname = name;
    Player& player = role.get<Player>();
    player.tell(appearanceChanged, player.id, int32_t{3}, name);
});

// Which of the others he fights. Those near see it by the colours of names.
const OnCommand fightMode(setFightMode, [](Role& role, int32_t mode) {
    constexpr int32_t forGuild = 3, last = 6, modeChanged = 5, notAllowed = -2606;
    if (mode < 0 || mode > last || (mode == forGuild && !role.record.familyId)) throw Refused{notAllowed};
    role.record.fightState = mode;
    Player& player = role.get<Player>();
    player.tell(appearanceChanged, player.id, modeChanged, mode);
});

}  // namespace others
