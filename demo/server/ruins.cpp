#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "features/dungeons/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"

namespace ruins {

using namespace demo;

constexpr int32_t isTop = -2220;

// What was found lately, the newest first.
struct RuinsFinds {
    static constexpr const char* saved = "ruins";
    static constexpr size_t most = 20;
    std::vector<RuinsFind> all;
};

struct Bloodline {
    static constexpr const char* saved = "bloodline";
    int32_t level = 0;
};

const OnDeed found([](Role& role, Deed deed, int32_t item, int32_t) {
    int32_t scene = role.record.sceneId;
    if (deed != Deed::Picked || !has(teskelmapId, scene / 100 * 100)) return;
    auto& finds = role.server.get<RuinsFinds>().all;
    finds.insert(finds.begin(), {role.record.nickname, item, scene});
    if (finds.size() > RuinsFinds::most) finds.pop_back();
});

const OnCommand finds(102618, [](Role& role) { return role.server.get<RuinsFinds>().all; });
const OnCommand runs(102111, [](Role& role) {
    std::vector<DungeonCount> all;
    for (int32_t id : teskelmapId) all.push_back({id, role.get<Dungeons>().of(id).runs});
    return all;
});

const OnCommand level(101148, [](Role& role) { return int32_t{role.get<Bloodline>().level}; });
const OnCommand raise(101149, [](Role& role) {
    int32_t& level = role.get<Bloodline>().level;
    const Value& next = table("xuemai")[level + 1];
    if (next.isNull()) throw Refused{isTop};
    role.get<Bag>().spend(next.i("item_id"), next.i("item_num"));
    ++level;
    return int32_t{level};
});
const OnStrength blood([](Role& role) -> const Value& {
    return table("xuemai")[role.get<Bloodline>().level]["property"];
});

}  // namespace ruins
