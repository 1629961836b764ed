#include "combat/FightControl.h"
#include "combat/messages.h"
#include "features/companions/mounts/events.h"
#include "features/items/bag/events.h"
#include "features/items/use/PiLiangUserAlert.h"
#include "features/welfare/treasuremaps/events.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemCount.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "net/BaseControl.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "screens/widgets/TaskUtil.h"
#include "script/SpendsNothing.h"
#include "velm/Dialog.h"
#include "world/leaving.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

namespace {

using Props = std::shared_ptr<const PropsVO>;

// What is asked about an item that is to be used.
struct Wish {
    Props item;
    const Value &row = table("item")[item->cid], &use = table("prop")[item->cid], &effect = use["effect"];
    int32_t cid = item->cid;

    bool does(std::string_view name) const { return effect["name"].view() == name; }
    // It brings levels, and he has reached the last one that it was made for.
    bool isPastItsLevel() const { return does("up_level") && reachLvl(effect.i("last"), Silently); }
};

// Activities that some items belong to. They are shown, and the item stays.
struct ActivityItem {
    int32_t first, last;
    const char* panel;
    int32_t activity;
};
using All = XinHuoDongGanS;
constexpr const char* ofOperator = "moneyactivity";
constexpr ActivityItem activityItems[] = {
    {250300210, 250300210, ofOperator, 501},
    {250300212, 250300212, "fuli", All::kfJiziDuiId},
    {250300213, 250300215, ofOperator, 501},
    {250300213, 250300215, "fuli", All::kfJiziDuiId},
    {250300216, 250300219, "hefu", All::HeFuDuiHuanId},
    {210201597, 210201601, ofOperator, 803},
    {ItemConst::shenCiFu, ItemConst::shenCiFu, "nvsheng", All::NVShenCiFuId},
    {ItemConst::YaoQianshu, ItemConst::YaoQianshu, "nvsheng", All::YAOQIANSHUId},
};
bool isOn(const ActivityItem& item) {
    bool runs =
        item.panel == ofOperator ? Hooks::runsActivity(item.activity) : session<All>().ActivityHave(item.activity);
    return runs && Hooks::isHaveOpenBut(item.panel);
}
// The first activity that runs now. False when the item belongs to none at all.
bool openActivity(int32_t cid) {
    bool belongs = false;
    for (const ActivityItem& item : activityItems) {
        if (cid < item.first || cid > item.last) continue;
        belongs = true;
        if (!isOn(item)) continue;
        UIopenManager::Open({.type = item.panel, .action = MenuParams::OPEN, .tag = ActivityTag{item.activity}});
        return true;
    }
    if (belongs) alertLanguage(Texts::notYetOpen);
    return belongs;
}

bool isGuildItem(int32_t cid) {
    return cid == ItemConst::hanghuizijin || cid == ItemConst::hanghuizijin1 || cid == ItemConst::hanghuigongxian;
}

// Takes whatever the player taps to the place where it is of use: a screen, a question, or the server.
struct ItemUse : BaseControl {
    // What is used by itself asks nothing.
    enum Amount { Asked, One, All } amount = Asked;

    ItemUse() {
        reply(useItem, [](const ItemCount& used) {
            PropsVO item(used.cid);
            tellPoints(used);
            if (auto left = session<ItemUses>().left(item)) ItemUses::tellLeft(item, *left);
        });
    }
    // What brings points that are seen in windows of their own only.
    static void tellPoints(const ItemCount& used) {
        constexpr std::pair<std::string_view, const char*> kinds[] = {
            {"boss_scroll", "神殿机会"}, {"lunhui", "轮回修为"}, {"skillbook", "熟练度"}};
        const Value &effect = table("prop")[used.cid]["effect"], &value = effect["value"];
        for (auto [name, points] : kinds)
            if (effect["name"].view() == name)
                Prompts::received(points + ("+" + std::to_string(value[1].i(value.i()) * int64_t{used.count})));
    }
    void useItself(const Hooks::Item& item, Amount wanted) {
        amount = wanted;
        usePros(item);
        amount = Asked;
    }

    void usePros(const Hooks::Item& item) {
        if (auto skill = std::dynamic_pointer_cast<const SkillVO>(item))
            return skill->isPassive() ? AlertCode(-1376) : session<FightControl>().setAttackSkill(*skill);
        auto props = std::dynamic_pointer_cast<const PropsVO>(item);
        if (!props || session<ItemDataManager>().isGrey(props->id)) return;
        auto& cooling = session<CoolManager>();
        int32_t cid = props->cid;
        if (cooling.isCool(cid) || (CoolManager::autoHuifu(cid) && cooling.isCool1())) return AlertCode(-1492);
        auto equip = std::dynamic_pointer_cast<const EquipVO>(props);
        // Without his word he only puts on what comes off again. An outfit never leaves the wardrobe.
        if (SpendsNothing::all && (!equip || ItemUtil::isOutfit(equip->part))) return;
        if (equip && !EqConst::isMajuType(equip->type)) return useEq(equip);
        if (std::dynamic_pointer_cast<const GemVO>(props)) {
            if (reachLvl(props->uselvl, Aloud)) UIopenManager::Open({"zb_zhuzao", 2});
            return;
        }
        usePro({props});
    }

    // The server knows what he has worn before, and may put on again whoever he is now.
    void useEq(const std::shared_ptr<const EquipVO>& equip) {
        if (ItemUtil::isSpare(*equip)) return Alert("你已拥有这件时装");
        MessageAlert({wearing, OwnSlot(*equip)}, {.cancel = true});
    }
    static Asking wearing(const OwnSlot& asked) {
        auto equip = asEquip(asked.find());
        if (!equip) return {};
        bool isForGood = ItemUtil::isOutfit(equip->part) && !equip->bind;
        return {isForGood ? equip->name + "放入衣橱后不能再交易或送人，确定吗？" : "", {Events::s_addequip, equip}};
    }

    // The first way that fits is the one.
    void usePro(const Wish& wish) {
        const PropsVO& item = *wish.item;
        if (openActivity(wish.cid)) return;
        if (!hasReached(item.uselvl))
            return Alert(item.tranLvl() ? language(100521, item.tranLvl()) : language(100524));
        if (wish.cid == ItemConst::Gaiming) return UIopenManager::Open({"gaiming"});
        if (EqConst::isMajuType(item.type)) return wearOnMount(wish);
        if (std::string link = wish.row.s("open"); !link.empty()) return followLink(wish, link);
        if (isGuildItem(wish.cid) && !myself().familyId) return Alert(language(11306) + language(-1404));
        if (wish.does("call_boss")) return callBoss(wish);
        if (ItemUses::isBottle(item.cid)) return openBottle(wish);
        if (ItemUses::treasureGrade(item.cid)) return SendEvent(Events::S_UseCangbaotu, item);
        if (const Value& place = table("treasure")[item.cid]["pos"]; !place.isNull()) return lead(place);
        if (wish.effect.isNull()) return alertLanguage(18068);
        useSome(wish);
    }

    void wearOnMount(const Wish& wish) {
        if (!session<GameStatic>().mcid) alertLanguage(215474);
        else SendEvent(Events::s_zhuangbeimaju, wish.cid, 0);
    }
    void followLink(const Wish& wish, const std::string& link) {
        bool isOil = wish.cid == 210200082 || wish.cid == 210201082;
        if (isOil && !wornAt(EqConst::WEAPON)) return AlertCode(-1306);
        if (link.find(',') == link.npos)
            UIopenManager::Open({.type = link, .action = MenuParams::OPEN, .tag = Hooks::Item(wish.item)});
        else TaskUtil::exeStr(link, wish.item.get());
    }
    void lead(const Value& place) {
        AutoRouteVO spot{.sceneId = place[0].i(), .cell = Cell{place[1].i(), place[2].i()}};
        UIopenManager::closeDialog("beibao");  // or he would walk behind it
        SendEvent(Events::player_automove, spot, false, false);
    }
    void callBoss(const Wish& wish) {
        constexpr int32_t firstDungeon = 20000;
        if (MapUtil::here() >= firstDungeon) return alertLanguage(103121);
        MessageAlert({usingUp, std::string("将召唤首领。"), OwnSlot(*wish.item), int64_t{1}});
    }
    // Bottles fill up while the player fights, and are drunk in a window of their own.
    void openBottle(const Wish& wish) {
        const PropsVO& item = *wish.item;
        const BottleKind& kind = *BottleKind::find(item.type);
        if (item.exp_qiu < item.item_copper) return alertLanguage(kind.notFull);
        if (!ItemUses::isOfUse(item))
            return wish.isPastItsLevel() ? MyAlert(215504, synthesize, {.ok = "合成"})
                                         : session<ItemUses>().tellWhyNone(item);
        auto full = std::const_pointer_cast<PropsVO>(wish.item);
        session<ItemUses>().*kind.full = full;
        UIopenManager::Open({.type = kind.panel, .action = MenuParams::OPEN, .tag = full});
    }

    void useSome(const Wish& wish) {
        const PropsVO& item = *wish.item;
        const auto& uses = session<ItemUses>();
        int64_t count = std::min<int64_t>(item.batch && amount != One ? item.counts : 1, uses.ofUse(item));
        OwnSlot asked(item);
        Order useAll{use, asked, count};
        if (wish.isPastItsLevel()) return offerSynthesis(asked, count);
        if (!count) return uses.tellWhyNone(item);
        int32_t price = wish.does("gamegift") ? table("gamegift")[item.cid]["award"][0].i("gold") : 0;
        if (price > 0) return MessageAlert({opening, asked, count, price}, {.cancel = true});
        if (wish.cid == ItemConst::CHUANSONG_CID) return leaveBy({use, asked, int64_t{1}});
        if (count > 1 && amount == Asked)
            return session<PiLiangUserAlert>().showPane({use, asked}, wish.item, static_cast<int>(count));
        useAll();
    }
    static Asking opening(const OwnSlot& asked, int64_t count, int32_t price) {
        auto item = asked.find();
        if (!item) return {};
        std::string words = "确定花费{0}打开" + Price(item->cid, count).text() + "吗？";
        return paying({MoneyUtil::Yuanbao, price * count}, words, {use, asked, count});
    }
    // Who is beyond the level that it leads to gets little or nothing of it.
    void offerSynthesis(const OwnSlot& asked, int64_t count) {
        constexpr int32_t levelTooHighText = 215504;
        if (!count) return MyAlert(levelTooHighText, synthesize, {.ok = language(1016228)});
        MyAlert({usingUp, language(levelTooHighText), asked, count},
                {.ok = language(160149), .no = language(1016228), .refused = synthesize});
    }
    static Asking usingUp(const std::string& why, const OwnSlot& asked, int64_t count) {
        auto item = asked.find();
        if (!item) return {};
        return {why + "确定使用" + item->name + "x" + std::to_string(count) + "吗？", {use, asked, count}};
    }
    static void synthesize() { UIopenManager::Open({.type = "beibao", .index = 4, .action = MenuParams::OPEN}); }
    // By the time he answers there may be less.
    static void use(const OwnSlot& asked, int64_t count) {
        if (auto item = asked.find())
            SendEvent(Events::s_useitem, asked, static_cast<int32_t>(std::min<int64_t>(count, item->counts)));
    }
};

const OfUse leadsHome(
    "back_city",
    [](const Value&) {
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        bool isAway = MapUtil::here() != MAP_VILLAGE || !MapUtil::issafety(session<MapData>().currPoint);
        return int64_t{isAway || (task && task->asksFor("back_city"))};
    },
    "你已经在青溪村了");
const Answer uses(Hooks::usePros, [](const Hooks::Item& item) { session<ItemUse>().usePros(item); });
const Answer usesOne(ItemDataManager::use,
                     [](const ItemDataManager::Item& item) { session<ItemUse>().useItself(item, ItemUse::One); });
const Answer usesAll(ItemDataManager::useAll,
                     [](const ItemDataManager::Item& item) { session<ItemUse>().useItself(item, ItemUse::All); });

}  // namespace
