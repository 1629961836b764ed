// Offers the objects ScriptViewUtil and NetInit to scripts, which contain functions of many features, as in
// `getInstanceScript("NetInit").isTongMeng(guild)`.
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

// Members of `object` that are the same as members of the class `className`. `names` lists their names. "A=B" means
// that the member A is called B in the other class.
struct SharedMembers {
    std::string object, className;
    std::string_view names;
};
const SharedMembers sharedMembers[] = {
    {"ScriptViewUtil", "DateUtil", "getTimeMint getfenZhong getMiaoNum formatShow"},
    {"ScriptViewUtil", "TooTipsUtil", "getVosuitInfo eqTaoZhuangNew isSuit"},
    {"ScriptViewUtil", "KeyboardControl", "addUiClickEvent"},
    {"NetInit", "ItemDataManager", "canHuiShou2"},
    {"NetInit", "ScriptViewUtil", "changeQlPro"},
    {"TipConst", "TipConst", "eqPart=EQPart"},
    {"ItemDataManager", "ItemDataManager",
     "_itemarr=itemarr _linShiBagItemArr=linShiBagItemArr _userNumArr=userNumArr"},
};
const bool sharedMembersAreOffered = [] {
    for (const auto& [object, className, names] : sharedMembers)
        for (std::string_view entry : split(names, ' ')) {
            std::string name(entry.substr(0, entry.find('=')));
            std::string nameThere(entry.substr(entry.find('=') + 1));  // the whole entry if it has no "="
            OfferAs(object + "." + name,
                    Told{[className, nameThere] { return Script::getDef(className).get(nameThere); }});
        }
    return true;
}();

// Returns a period as a text. The days are counted from the server's first day, which is 1. With `merged` they are
// counted from the day when the server was merged with others.
std::string dataTimes(int32_t first, int32_t last, bool merged) {
    constexpr int32_t lastSecond = 86399;
    return DateUtil::hefuOpen(first - 1, merged) + " " + DateUtil::getPeriodTimes(0) + "--" +
           DateUtil::hefuOpen(last - 1, merged) + DateUtil::getPeriodTimes(lastSecond);
}
// Finds the wings by the id of their appearance. Returns the id itself if there are none.
int32_t bySszId(int32_t look) {
    for (const Value::Field& wings : table("wing_level").fields())
        if (wings.value.i("zssz") == look) return wings.key.i();
    return look;
}
// Formats a date without the year, as in "03月05日20时30分".
std::string getTimeFormat2(int64_t milliseconds) {
    std::string time = DateUtil::getTimeFormat2(milliseconds);  // 2024-03-05 20:30:00
    return time.substr(5, 2) + "月" + time.substr(8, 2) + "日" + time.substr(11, 2) + "时" + time.substr(14, 2) + "分";
}
// The seconds until an activity with these opening hours closes, or 0 if it isn't open.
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
// A record with the slots as the names of its fields.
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
