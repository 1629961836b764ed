// Functions with which scripts ask what the ids of items, parts of the equipment, slots and currencies mean.
#include "base/number.h"
#include "combat/StateVO.h"
#include "features/opsactivities/window/messages.h"
#include "gamedata/AnCategory.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/DupVo.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/FriendVO.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemRecord.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/ThingAttackVO.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

namespace {

// The kind of an item. The first three digits of its id tell it.
int32_t getItemtype(std::string cid) { return ItemConst::getItemtype(toInt(toNumber(cid.substr(0, 3)))); }
// All three go through the local getItemtype, which takes a whole id, while ItemConst::getItemtype
// takes only the number made of its first three digits. For "210200085" that number is 210. The id
// is text so that its leading digits can be cut off, and an id shorter than three characters is
// passed on whole.
const OfferAs kindsOfIds[] = {
    {"ItemConst.getItemtype", getItemtype},
    {"ItemConst.isType", [](std::string cid, int32_t type) { return getItemtype(cid) == type; }},
    {"ItemConst.isProduce", [](std::string cid) { return getItemtype(cid) == ItemConst::Produce; }},
};
// Nothing in the file reads these objects. They exist for what their construction does, so
// removing one that looks unused takes its functions away from the scripts.
const Offer<&ItemConst::isChest, &ItemConst::isGouhuo, &ItemConst::TeQuanName> thingCodes;
const Offer<&EqConst::isBasePart, &EqConst::isOldBasePart, &EqConst::isShenZhuang, &EqConst::isHunZhuang,
            &EqConst::isrongyao, &EqConst::isWingPart, &EqConst::isMaJuPart, &EqConst::islunhui, &EqConst::canXieXia,
            &EqConst::isMajuType>
    partCodes;
const Offer<&SequenceUtil::GetType, &SequenceUtil::isBodySeq, &SequenceUtil::getBodySeq> containers;
const Offer<&StateVO::isUiEff, &StateVO::isDaojishi> stateCodes;
// Entries stand here when a script needs a different signature, an extra value or a small
// calculation. getId packs two numbers into one: type 8 and id 3 give 8 * 16 + 3 = 131, and pairs
// stay distinct while id is from 0 to 15. getColorStr1 puts "0x" in place of the first character
// of getColorStr. isZhanshen excludes both bounds, which don't fit in 32 bits, hence int64_t.
const OfferAs codes[] = {
    {"EqConst.showLvlPart", [](int32_t part) { return !EqConst::isBasePart(part); }},
    {"SequenceUtil.Check", &SequenceUtil::Check, 5000},
    {"SequenceUtil.getBodyPart", [](int32_t seq) { return seq - SequenceUtil::sBody; }},
    {"ColorUtil.getColorStr1", [](uint32_t color) { return "0x" + ColorUtil::getColorStr(color).substr(1); }},
    {"AnKind.getId", [](int32_t type, int32_t id) { return type * 16 + id; }},
    {"AnKind.xianmoCan",
     [](int32_t cid) { return table("robot")[cid].i("boss_point") <= MoneyUtil::haveMoenyNum(MoneyUtil::XMJZ); }},
    {"AnKind.isZhanshen", [](int64_t id) { return id > 40000000000 && id < 50000000000; }},
};

// The models of equipment on a player. They differ for men and women.
const OfferAs looks[] = {
    {"AnCategory.getjid", [](int32_t cid) { return AnCategory::getjid(cid); }},
    {"AnCategory.getUserEQ", &AnCategory::getUserEQ, 1},
    {"AnCategory.getUserCloth", &AnCategory::getUserCloth, 1},
    {"AnCategory.getUserShiZhuang", &AnCategory::getUserShiZhuang, 1},
    {"AnCategory.getUserEQ_b", &AnCategory::getUserEQ_b, 1, false},
    {"AnCategory.getUserCloth_B", &AnCategory::getUserCloth_B, 1, false},
};

// Whether the player has so much of one currency.
template <MoneyUtil::Currency code> bool hasMoney(double amount, Tell tell) {
    return MoneyUtil::haveMoenyByType(amount, code, tell);
}
// Whether the player has so much money. If not, `tell` shows a message, and `quickBuy` a window in which he can buy
// more.
bool havebindmoeny(double amount, Tell tell, bool quickBuy) {
    bool isEnough = MoneyUtil::haveAllMoney(amount, tell, false);
    // The window doesn't depend on `tell`: with `tell` off and `quickBuy` on, a shortage still
    // opens it.
    if (!isEnough && quickBuy) Prompts::showKuaiJie("yuanbao");
    // The answer dates from before the window opened, so a script has to ask again after a
    // purchase.
    return isEnough;
}
// The values after a function line up with its last parameters: one for hasMoney, which is `tell`,
// and two for havebindmoeny, which are `tell` and `quickBuy`.
const OfferAs purses[] = {
    {"MoneyUtil.haveMoney", hasMoney<MoneyUtil::Money>, true},
    {"MoneyUtil.havebindmoeny", havebindmoeny, true, true},
    {"MoneyUtil.haveGongxian", hasMoney<MoneyUtil::Gongxian>, true},
    {"MoneyUtil.havejifen", hasMoney<MoneyUtil::JIFEN>, true},
    {"MoneyUtil.haveEqJifen", hasMoney<MoneyUtil::EqJiFen>, false},
    {"MoneyUtil.haveRONGYAOBI", hasMoney<MoneyUtil::RONGYAOBI>, false},
    {"MoneyUtil.haveLongchenjifen", hasMoney<MoneyUtil::LCjifen>, false},
    {"MoneyUtil.MoneyShowStr", &MoneyUtil::getMoneyShowStr, 1000000},
};

const Offer<&GameStatic::sendes, &GameStatic::mcid, &GameStatic::tejieLvl, &GameStatic::currTTT> ownProgress;
// The member is a template argument, so each instance is a plain function of one number, as the
// table below needs.
template <auto member> void setProgress(int32_t value) { session<GameStatic>().*member = value; }
// The "=" at the end belongs to the name and keeps a setter apart from the reader of the same
// member in ownProgress. sendes has a reader there but no setter here.
const OfferAs writableProgress[] = {{"GameStatic.mcid=", setProgress<&GameStatic::mcid>},
                                    {"GameStatic.tejieLvl=", setProgress<&GameStatic::tejieLvl>},
                                    {"GameStatic.currTTT=", setProgress<&GameStatic::currTTT>}};

const OfferRecord<FriendVO> friendRecord;
const OfferRecord<StateVO> stateRecord;
const OfferRecord<ThingAttackVO> attackRecord;
const OfferRecord<ItemUpdateVO> changeRecord;
const OfferRecord<ActivityVO> activityRecord;
const OfferRecord<DupInfoVo> dungeonRecord;
const OfferRecord<Hhvo> guildRecord;
const OfferRecord<HotkeyVO> hotkeyRecord;

}  // namespace
