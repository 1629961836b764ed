// Answers commands that concern other players: looking at their equipment, changing one's name, and choosing whom one
// can attack.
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

constexpr int32_t noSuchPlayer = -1, nameTaken = -1103;

// Adds what the player wears. Equipment of his first class is also listed while he plays another class, because sets of
// equipment count it.
void addEquipment(const Role& other, LookedAt& seen) {
    constexpr int32_t lastPart = 99;
    const Bag& bag = other.get<Bag>();
    const auto& classes = other.record.funArr;
    int32_t firstClass = classes.empty() ? 0 : classes[0];
    for (int32_t part = 1; part <= lastPart; ++part) {
        int32_t presentSlot = bag.placeOf(part), firstClassSlot = bag.placeOf(part, firstClass);
        if (const ItemRecord* item = bag.inSlot(presentSlot)) seen.equips.push_back({*item});
        if (firstClassSlot == presentSlot) continue;
        if (const ItemRecord* item = bag.inSlot(firstClassSlot)) seen.equips.push_back({*item});
    }
}

// The player looks at another one, who needn't be in the game at the moment. Each feature adds its part in an OnLook.
const OnCommand look(lookAtPlayer, [](Role& role, int64_t id) {
    constexpr int32_t places = 11;  // for equipment that can be improved
    auto other = role.server.accounts.findRole(id);
    if (!other) throw Refused{noSuchPlayer};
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
    addEquipment(*other, seen);
    seen.parts.resize(places);
    for (auto addPart : OnLook::all()) addPart(*other, seen);
    return seen;
});

// The numbers that tell the clients what has changed in a player's appearance.
constexpr int32_t nameChanged = 3, fightModeChanged = 5;

const OnCommand rename(Events::s_changname, [](Role& role, const std::string& name) {
    if (!isName(name) || role.server.accounts.findRole(name)) throw Refused{nameTaken};
    role.get<Bag>().spend(ItemConst::Gaiming, 1);
    role.record.nickname = name;
    Player& player = role.get<Player>();
    player.tell(appearanceChanged, player.id, nameChanged, name);
});

// The player chooses which other players he can attack, for example everybody outside his guild. The clients near him
// show that by the colours of names.
const OnCommand chooseFightMode(setFightMode, [](Role& role, int32_t mode) {
    constexpr int32_t forGuild = 3, lastMode = 6, notAllowed = -2606;
    bool isMode = mode >= 0 && mode <= lastMode;
    bool lacksGuild = mode == forGuild && !role.record.familyId;
    if (!isMode || lacksGuild) throw Refused{notAllowed};
    role.record.fightState = mode;
    Player& player = role.get<Player>();
    player.tell(appearanceChanged, player.id, fightModeChanged, mode);
});

}  // namespace others
