// What scripts hear of the player and of the scene that he is in, behind what the game hears itself.
#include "gamedata/Battlefield.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "world/entities/events.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/events.h"
#include "world/replication/events.h"

namespace {

const ScriptNews<bool> comesHome("MobileKuaFu", Events::mapChange, [](int32_t scene) -> std::optional<bool> {
    bool isAbroad = MapUtil::isKuaFu(scene);
    if (isAbroad == MapUtil::isKuaFu()) return {};
    return !isAbroad;
});
const ScriptNews<> entersFloor("mafangmidatanext", Events::minmapChangeid,
                               [](int32_t scene) { return MapUtil::isMofang(scene) && scene != MAP_MOFANGBOSS; });
const ScriptNews<> otherSkills("setskilllist", Events::upPlayerfun);
const ScriptNews<> prestige("playerChangeDouLi", Events::upshengwangshowtishi);
const ScriptNews<bool> otherVip("changeVipMeiRiLiBaoState", Events::playervipchange,
                                [] { return std::optional(false); });
const ScriptNews<> rises("uplevelgift_info", Events::playerlvlup, [] { return myself().trangeLvl < 1; });

const ScriptNews<> merges("up_herohetidata", {500803});
const ScriptNews<int32_t> treasures("RETURN_DABAO_INFO", {500198});
const ScriptNews<std::vector<BattleRank>> contest(
    "s_shuiyuzhenlistdatas", 801103, [](const BattleRanks& list) -> std::optional<std::vector<BattleRank>> {
        if (MapUtil::here() != MAP_ZHENGFENG) return {};
        return list.ranks;
    });

}  // namespace
