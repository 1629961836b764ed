// What scripts hear of the player and of the scene that he is in, behind what the game hears itself; and what they read
// of the session by the names that they know.
#include "config/GlobalVar.h"
#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "session/hud/HudModes.h"
#include "session/MainSprite.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "world/entities/events.h"
#include "world/events.h"
#include "world/map/MapData.h"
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

const OfferAs blackboard[] = {
    {"GlobalVar.isOpenModule", Told{&UIopenManager::isOpenModule}},
    {"GlobalVar.isJingJian", Told{[] { return session<HudModes>().mode().isJingJian; }}},
    {"GlobalVar.isKuaFu", Told{[] { return MapUtil::isKuaFu(); }}},
    {"GlobalVar.definitions", Told{[] { return Script::getDef("Definitions"); }}},
    {"GlobalVar.itemManagr", Told{[] { return Script::getDef("ItemDataManager"); }}},
    {"GlobalVar.mainSprite", Told{[] { return &session<MainSprite>(); }}},
    {"GlobalVar.top", Told{[] { return &App::dialog->getTopBox(); }}},
};
const Offer<&GlobalVar::severObj, &MapData::sceneReady> others("GlobalVar");

}  // namespace
