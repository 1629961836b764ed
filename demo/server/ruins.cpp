// The ruins: a dungeon whose finds are announced to everybody, and the bloodline (血脉), whose levels make the player
// stronger.
#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/ruins/events.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "screens/texts.h"

namespace ruins {

using namespace demo;

// The items that players have found in the ruins, the newest first.
struct RuinsFinds {
    static constexpr const char* saved = "ruins";
    static constexpr size_t most = 20;
    std::vector<RuinsFind> all;
};

struct Bloodline {
    static constexpr const char* saved = "bloodline";
    int32_t level = 0;
};

// Lists an item that a player has picked up in one of the ruins. All floors of a ruin have numbers of the same hundred.
const OnDeed found([](Role& role, Deed deed, int32_t item, int32_t) {
    int32_t scene = role.record.sceneId;
    bool isInRuins = has(teskelmapId, scene / 100 * 100);
    if (deed != Deed::Picked || !isInRuins) return;
    auto& finds = role.server.get<RuinsFinds>().all;
    finds.insert(finds.begin(), {role.record.nickname, item, scene});
    if (finds.size() > RuinsFinds::most) finds.pop_back();
});

const OnCommand finds(Events::send_teskelyiji_jiluinfo, [](Role& role) { return role.server.get<RuinsFinds>().all; });
const OnCommand runs(Events::send_teskelyijifuben_info, [](Role& role) {
    std::vector<DungeonCount> runs;
    for (int32_t id : teskelmapId) runs.push_back({id, role.get<Dungeons>().of(id).runs});
    return runs;
});

const OnCommand level(Events::send_teskelxueji_lvl, [](Role& role) { return int32_t{role.get<Bloodline>().level}; });
const OnCommand raise(Events::send_teskelxueji_shengji, [](Role& role) {
    int32_t& level = role.get<Bloodline>().level;
    const Value& next = table("xuemai")[level + 1];
    if (next.isNull()) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(next.i("item_id"), next.i("item_num"));
    ++level;
    return int32_t{level};
});
const OnStrength blood([](Role& role) -> const Value& {
    return table("xuemai")[role.get<Bloodline>().level]["property"];
});

}  // namespace ruins
