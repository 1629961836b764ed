// Two objects on which scripts find rules of many features: getInstanceScript("NetInit").isTongMeng(guild).
#include "base/text.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/ViewedPlayer.h"
#include "gamedata/ZhuLingData.h"
#include "screens/hooks.h"
#include "screens/panels/cheakOpenDay.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "world/player/ThingPickControl.h"

namespace {

// What stands on other classes as well; NAME=OTHER where it is called otherwise there.
struct Elsewhere {
    std::string object, className;
    std::string_view names;
};
const Elsewhere elsewhere[] = {
    {"ScriptViewUtil", "DateUtil", "getTimeMint getfenZhong getMiaoNum formatShow"},
    {"ScriptViewUtil", "TooTipsUtil", "getVosuitInfo eqTaoZhuangNew isSuit"},
    {"ScriptViewUtil", "KeyboardControl", "addUiClickEvent"},
    {"NetInit", "ItemDataManager", "canHuiShou2"},
    {"NetInit", "ScriptViewUtil", "changeQlPro"},
    {"TipConst", "TipConst", "eqPart=EQPart"},
    {"ItemDataManager", "ItemDataManager",
     "_itemarr=itemarr _linShiBagItemArr=linShiBagItemArr _userNumArr=userNumArr"},
};
const bool areHereAsWell = [] {
    for (const auto& [object, className, names] : elsewhere)
        for (std::string_view name : split(names, ' '))
            OfferAs(object + "." + std::string(name.substr(0, name.find('='))),
                    Told{[className, other = std::string(name.substr(name.find('=') + 1))] {
                        return Script::getDef(className).get(other);
                    }});
    return true;
}();

// Days count from 1, the server's first one; `merged` counts from when it was merged with others.
std::string dataTimes(int32_t first, int32_t last, bool merged) {
    constexpr int32_t lastSecond = 86399;
    return DateUtil::hefuOpen(first - 1, merged) + " " + DateUtil::getPeriodTimes(0) + "--" +
           DateUtil::hefuOpen(last - 1, merged) + DateUtil::getPeriodTimes(lastSecond);
}
// The wings that look like this.
int32_t bySszId(int32_t look) {
    for (const Value::Field& wings : table("wing_level").fields())
        if (wings.value.i("zssz") == look) return wings.key.i();
    return look;
}
// Of this year: 03月05日20时30分.
std::string getTimeFormat2(int64_t milliseconds) {
    std::string time = DateUtil::getTimeFormat2(milliseconds);  // 2024-03-05 20:30:00
    return time.substr(5, 2) + "月" + time.substr(8, 2) + "日" + time.substr(11, 2) + "时" + time.substr(14, 2) + "分";
}
// Until it closes, to the second.
int32_t activityTime(int32_t open, int32_t close) {
    return DateUtil::activityTime(open, close) ? DateUtil::haveTimeNum(open, close) : 0;
}
const Offer<dataTimes, activityTime, bySszId, getTimeFormat2, cheakOpenDay, &ThingPickControl::canPickType> views(
    "ScriptViewUtil");
const OfferAs ofItems[] = {
    {"ScriptViewUtil.usePros",
     [](Hooks::Item item) {
         if (item) Hooks::usePros(item);
     }},
    {"ScriptViewUtil.canDaZao", [](Hooks::Item item) { return item && Hooks::canDaZao(*item); }},
    {"ScriptViewUtil.canhuishouVo",
     [](std::shared_ptr<const EquipVO> equip) { return equip && equip->uselvl <= ItemUtil::huishouMaxLvl(); }},
    {"ScriptViewUtil.huishouMaxLvl", Told{&ItemUtil::huishouMaxLvl}},
};

using Infused = std::map<int32_t, std::vector<Washed>>;
ScriptValue bySlot(const Infused& infused) {
    auto slots = std::make_shared<ScriptMap>();
    for (const auto& [seq, entries] : infused) slots->set(std::to_string(seq), toScript(entries));
    return ScriptValue(std::move(slots));
}
const OfferAs fromServer[] = {
    {"NetInit.teamdata", Told{[] { return Script::getDef("TeamDataManager"); }}},
    {"NetInit.weekNum", Told{[] { return session<BaozangGan>().weekNum; }}},
    {"NetInit.chongzhiNum", Told{[] { return session<GameStatic>().chongzhiNum; }}},
    {"NetInit.showBaseEqarr", Told{[] {
         auto player = session<LastViewed>().player;
         return player ? player->showBaseEqarr : std::vector<std::shared_ptr<EquipVO>>();
     }}},
    {"NetInit.zhuilingData", Told{[] { return bySlot(session<ZhuLingData>().zhuilingData); }}},
    {"ShengLingControl.paiHangZhulingData", Told{[] {
         auto player = session<LastViewed>().player;
         return bySlot(player ? player->zhulingData : Infused());
     }}},
    {"NetInit.clearBag", &ZhuLingData::clearBag},
    {"NetInit.getZhuLingShowText", [](int32_t seq) { return session<ZhuLingData>().getZhuLingShowText(seq).markup; }},
    {"NetInit.getZhulingTextByArr",
     [](std::vector<Washed> entries) { return ZhuLingData::getZhulingTextByArr(entries).markup; }},
};

}  // namespace
