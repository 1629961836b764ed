#include "world/map/SceneRule.h"

#include "base/lists.h"
#include "gamedata/Scenes.h"
#include "screens/panels/room.h"
#include "world/map/MapUtil.h"

bool SceneRule::operator()() const { return (*this)(MapUtil::here()); }

bool SceneRule::operator()(int32_t scene) const {
    return any(scenes_, [&](const Range& range) { return scene >= range.first && scene <= range.last; });
}

using Where = const SceneRule;

// In this order: the scenes of the open world, dungeons, towers, the zombies' siege with players of other servers, and
// battles.
Where MapUtil::isBaseScene{{0, 19999}};
Where MapUtil::isDuplicate{{20000, 29999}};
Where MapUtil::isTower{Map_WKTTT, MAP_TONGTIAN, MAP_KFTONGTIAN};
Where MapUtil::isKuaFu{Map_SangShi, Map_SangShi1};
Where MapUtil::isZhanChangIn{{30000, 30599}, Map_1v1, {30603, 39999}};

// Scenes in which the game doesn't lead the player on to the tasks of the open world.
Where MapUtil::isXianYou{{20000, 29999},
                         {30500, 30599},
                         {MAP_SHENWEI, MAP_SHENWEI + 99},
                         {MAP_JIALAN, MAP_JIALAN_MAX},
                         {MAP_TIANKONG, MAP_TIANKONG_MAX},
                         {MAP_LONGZANG, MAP_LONGZANG_MAX},
                         {MAP_DABAO_MIN, MAP_TESHU1},
                         {MAP_BENYUAN_MIN, MAP_BENYUAN_MAX},
                         {MAP_XIULUO_MIN, MAP_XIULUO_MAX},
                         {MAP_BOSSZHIJIA_MIN, MAP_BOSSZHIJIA_MAX},
                         {MAP_LUDRA_MIN, MAP_LUDRA_MAX},
                         {MAP_ZHUANSHENG_MIN, MAP_ZHUANSHENG_MAX},
                         {MAP_SHALU_MIN, MAP_SHALU_MAX},
                         MAP_BAOSHISHOP,
                         MAP_SHOUREN,
                         MAP_JIDOUBOSS,
                         MAP_HFJIDOU,
                         MAP_XINGCHEN,
                         Map_BIRNAL,
                         MAP_TONGTIAN,
                         MAP_DUOBAO,
                         MAP_RUQIN,
                         MAP_ZHENGFENG,
                         Map_SangShi,
                         Map_1v1,
                         MAP_ZHADAN,
                         MAP_SHIJIEBOSS,
                         MAP_BENZHEN,
                         MAP_JIANGSHI,
                         MAP_TOLVEK,
                         MAP_KUAZHEN};
Where MapUtil::isFengMoMap{{MAP_TASKFENGMO, MAP_TASKFENGMO + 1}, {MAP_FENGMO, MAP_FENGMO + 1}};
Where MapUtil::isMofang{{30500, 30599}};
Where MapUtil::isLongcheng{MAP_LONGCHENG, Map_LCZC};
Where MapUtil::isLongchengZC{Map_LCZC};
Where MapUtil::isTeShuMap{MAP_TESHU, MAP_TESHU1};
Where MapUtil::isShowkfBoss{{MAP_KFBOSS, MAP_KFBOSS_MAX}};
Where MapUtil::isAi1V1{{Map_AI1v1, Map_AI1v1_MAX}};
Where MapUtil::iswakuang{MAP_VIPWAKUANG, MAP_WAKUANG};
Where MapUtil::isGuoZhan{{MAP_GUOZHAN_MIN, MAP_GUOZHAN_MAX}};

// Scenes with a countdown, scenes without the buttons in the upper right corner, and scenes in which things are drawn
// at any distance from the player.
Where MapUtil::isDaojishi{MAP_DUOBAO, MAP_RUQIN, MAP_ZHENGFENG, Map_1v1, MAP_BENZHEN, MAP_JIANGSHI, MAP_KUAZHEN};
Where MapUtil::notClickMap{Map_SangShi, MAP_PELMAR_WAR, MAP_BRAWL};
Where MapUtil::isNotRemoveSc{MAP_JIANGSHI};

static const Answer timed(isTimed, [] { return !MapUtil::isBaseScene() || MapUtil::isTower(); });
