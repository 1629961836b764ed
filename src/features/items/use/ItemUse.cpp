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

// An item that the player wants to use, with its rows in the tables.
struct Wish {
    Props item;
    const Value &row = table("item")[item->cid], &use = table("prop")[item->cid], &effect = use["effect"];
    int32_t cid = item->cid;

    bool does(std::string_view name) const { return effect["name"].view() == name; }
    // The item raises the player's level, but he has already reached the last level for which it was made.
    bool isPastItsLevel() const { return does("up_level") && reachLvl(effect.i("last"), Silently); }
};

// The player can exchange some items in an activity. When he uses such an item, the window of the activity opens, and
// he keeps the item.
struct ActivityItem {
    int32_t first, last;  // the ids of the items
    const char* panel;    // the key of the panel in which the activity is found
    int32_t activity;     // the number of the activity, or its type if the operator runs it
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
// Opens the first running activity for the item. If none is running, the player is told so. Returns false if the item
// doesn't belong to any activity.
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

// Decides what happens when the player uses an item: a window opens, the player is asked, or the server gets the
// command.
struct ItemUse : BaseControl {
    // How many items of a stack are used. Only for `Asked` the player can choose the number. The others are for items
    // that the game uses by itself.
    enum Amount { Asked, One, All } amount = Asked;
    ItemUse() {
        reply(useItem, [](const ItemCount& used) {
            PropsVO item(used.cid);
            tellPoints(used);
            if (auto left = session<ItemUses>().left(item)) ItemUses::tellLeft(item, *left);
        });
    }
    // Tells the player how many points an item has brought him. This is only for three kinds of points, which he
    // otherwise sees only in the window of their feature.
    static void tellPoints(const ItemCount& used) {
        constexpr std::pair<std::string_view, const char*> kinds[] = {
            {"boss_scroll", "神殿机会"}, {"lunhui", "轮回修为"}, {"skillbook", "熟练度"}};
        const Value &effect = table("prop")[used.cid]["effect"], &value = effect["value"];
        for (auto [effectName, pointsName] : kinds) {
            if (effect["name"].view() != effectName) continue;
            int32_t pointsOfItem =
                value[1].i(value.i());  // `value` is a list with the points behind an id, or a number
            int64_t points = pointsOfItem * int64_t{used.count};
            Prompts::received(pointsName + ("+" + std::to_string(points)));
        }
    }
    // Uses one item or a whole stack without asking the player for the number.
    void useItself(const Hooks::Item& item, Amount wanted) {
        amount = wanted;
        usePros(item);
        amount = Asked;
    }

    // Called when the player taps an item or a skill to use it.
    void usePros(const Hooks::Item& item) {
        constexpr int32_t isPassive = -1376, isCoolingDown = -1492;
        if (auto skill = std::dynamic_pointer_cast<const SkillVO>(item)) {
            if (skill->isPassive()) AlertCode(isPassive);
            else session<FightControl>().setAttackSkill(*skill);
            return;
        }
        auto props = std::dynamic_pointer_cast<const PropsVO>(item);
        if (!props) return;
        bool isInUse = session<ItemDataManager>().isGrey(props->id);  // for example offered in a trade
        if (isInUse) return;
        if (hasCooldown(props->cid)) return AlertCode(isCoolingDown);
        auto equip = std::dynamic_pointer_cast<const EquipVO>(props);
        // When the game uses an item by itself, the player must be able to undo it. So it only puts on equipment, but
        // no outfit, because an outfit can't be taken out of the wardrobe again.
        bool isAutomatic = SpendsNothing::all > 0;
        bool canBeUndone = equip && !ItemUtil::isOutfit(equip->part);
        if (isAutomatic && !canBeUndone) return;
        bool isForMount = equip && EqConst::isMajuType(equip->type);
        if (equip && !isForMount) useEq(equip);
        else if (std::dynamic_pointer_cast<const GemVO>(props)) useGem(*props);
        else usePro({props});
    }
    static bool hasCooldown(int32_t cid) {
        auto& cooldowns = session<CoolManager>();
        return cooldowns.isCool(cid) || (CoolManager::autoHuifu(cid) && cooldowns.isCool1());
    }
    // Gems are put into equipment at the forge.
    static void useGem(const PropsVO& gem) {
        constexpr int gemPage = 2;
        if (reachLvl(gem.uselvl, Aloud)) UIopenManager::Open({"zb_zhuzao", gemPage});
    }

    // Puts equipment on. The client doesn't check whether the player can wear it. The server does that, because he may
    // put on again what he has worn before with another class or gender.
    void useEq(const std::shared_ptr<const EquipVO>& equip) {
        if (ItemUtil::isSpare(*equip)) return Alert("你已拥有这件时装");
        MessageAlert({wearing, OwnSlot(*equip)}, {.cancel = true});
    }
    // The question before equipment is put on. Only an outfit that can still be traded needs one, because it can't be
    // traded any more when it is in the wardrobe. Without a text the equipment is put on at once.
    static Asking wearing(const OwnSlot& slot) {
        auto equip = asEquip(slot.find());
        if (!equip) return {};
        bool losesTrade = ItemUtil::isOutfit(equip->part) && !equip->bind;
        return {losesTrade ? equip->name + "放入衣橱后不能再交易或送人，确定吗？" : "", {Events::s_addequip, equip}};
    }

    // Uses an item that isn't equipment. There are many kinds of items, and the first rule that fits decides.
    void usePro(const Wish& wish) {
        constexpr int32_t rebirthNeeded = 100521, levelTooLow = 100524, noGuild = 11306, cantUse = -1404,
                          hasNoUse = 18068;
        const PropsVO& item = *wish.item;
        if (openActivity(wish.cid)) return;
        if (!hasReached(item.uselvl))
            return Alert(item.tranLvl() ? language(rebirthNeeded, item.tranLvl()) : language(levelTooLow));
        if (wish.cid == ItemConst::Gaiming) return UIopenManager::Open({"gaiming"});  // gives the role a new name
        if (EqConst::isMajuType(item.type)) return wearOnMount(wish);                 // gear for the mount
        if (std::string link = wish.row.s("open"); !link.empty()) return followLink(wish, link);
        if (isGuildItem(wish.cid) && !myself().familyId) return Alert(language(noGuild) + language(cantUse));
        if (wish.does("call_boss")) return callBoss(wish);
        if (ItemUses::isBottle(item.cid)) return openBottle(wish);
        if (ItemUses::treasureGrade(item.cid)) return SendEvent(Events::S_UseCangbaotu, item);
        if (const Value& place = table("treasure")[item.cid]["pos"]; !place.isNull()) return walkTo(place);
        if (wish.effect.isNull()) return alertLanguage(hasNoUse);
        useSome(wish);
    }

    void wearOnMount(const Wish& wish) {
        constexpr int32_t noMount = 215474;
        if (!session<GameStatic>().mcid) alertLanguage(noMount);
        else SendEvent(Events::s_zhuangbeimaju, wish.cid, 0);
    }
    // Opens the window that belongs to the item. `link` is the key of a panel, or a command for TaskUtil::exeStr().
    void followLink(const Wish& wish, const std::string& link) {
        constexpr int32_t oil = 210200082, superOil = 210201082, weaponNeeded = -1306;
        bool isOil = wish.cid == oil || wish.cid == superOil;
        if (isOil && !wornAt(EqConst::WEAPON)) return AlertCode(weaponNeeded);
        bool isPanel = link.find(',') == link.npos;
        if (isPanel) UIopenManager::Open({.type = link, .action = MenuParams::OPEN, .tag = Hooks::Item(wish.item)});
        else TaskUtil::exeStr(link, wish.item.get());
    }
    void walkTo(const Value& place) {
        AutoRouteVO spot{.sceneId = place[0].i(), .cell = Cell{place[1].i(), place[2].i()}};
        UIopenManager::closeDialog("beibao");  // it would hide the player's way
        SendEvent(Events::player_automove, spot, false, false);
    }
    void callBoss(const Wish& wish) {
        constexpr int32_t firstDungeon = 20000, notInThisScene = 103121;
        if (MapUtil::here() >= firstDungeon) return alertLanguage(notInThisScene);
        MessageAlert({usingUp, std::string("将召唤首领。"), OwnSlot(*wish.item), int64_t{1}});
    }
    // Opens the window in which the player drinks a bottle. If the bottle isn't full, or wouldn't help him, he is told
    // so instead.
    void openBottle(const Wish& wish) {
        const PropsVO& item = *wish.item;
        const BottleKind& kind = *BottleKind::find(item.type);
        bool isFull = item.exp_qiu >= item.item_copper;  // the content and the capacity
        if (!isFull) return alertLanguage(kind.notFull);
        if (!ItemUses::isOfUse(item)) {
            if (wish.isPastItsLevel()) MyAlert(levelTooHigh, synthesize, {.ok = "合成"});
            else session<ItemUses>().tellWhyNone(item);
            return;
        }
        auto full = std::const_pointer_cast<PropsVO>(wish.item);
        session<ItemUses>().*kind.full = full;  // the window shows the bottle that is stored there
        UIopenManager::Open({.type = kind.panel, .action = MenuParams::OPEN, .tag = full});
    }

    // Uses an item, or several of a stack if the server allows that for this kind. Some items need a question first.
    void useSome(const Wish& wish) {
        const PropsVO& item = *wish.item;
        const auto& uses = session<ItemUses>();
        bool isWholeStack = item.batch && amount != One;
        int64_t count = std::min<int64_t>(isWholeStack ? item.counts : 1, uses.ofUse(item));
        OwnSlot slot(item);
        if (wish.isPastItsLevel()) return offerSynthesis(slot, count);
        if (!count) return uses.tellWhyNone(item);
        int32_t giftPrice = wish.does("gamegift") ? table("gamegift")[item.cid]["award"][0].i("gold") : 0;
        if (giftPrice > 0) return MessageAlert({opening, slot, count, giftPrice}, {.cancel = true});
        bool isReturnScroll = wish.cid == ItemConst::CHUANSONG_CID;
        if (isReturnScroll) return leaveBy({use, slot, int64_t{1}});
        bool asksForCount = count > 1 && amount == Asked;
        if (asksForCount) return session<PiLiangUserAlert>().showPane({use, slot}, wish.item, static_cast<int>(count));
        use(slot, count);
    }
    // The question before the player pays for opening a gift.
    static Asking opening(const OwnSlot& slot, int64_t count, int32_t price) {
        auto item = slot.find();
        if (!item) return {};
        std::string words = "确定花费{0}打开" + Price(item->cid, count).text() + "吗？";
        return paying({MoneyUtil::Yuanbao, price * count}, words, {use, slot, count});
    }
    // Called for an item that was made for lower levels than that of the player, so that it brings him little or
    // nothing. The player is offered to synthesize a better item from it. If `count` items would still help him, he can
    // also use them.
    void offerSynthesis(const OwnSlot& slot, int64_t count) {
        constexpr int32_t synthesizeLabel = 1016228, useLabel = 160149;
        if (!count) return MyAlert(levelTooHigh, synthesize, {.ok = language(synthesizeLabel)});
        MyAlert({usingUp, language(levelTooHigh), slot, count},
                {.ok = language(useLabel), .no = language(synthesizeLabel), .refused = synthesize});
    }
    // The question before items are used up. `why` is the sentence with which it begins.
    static Asking usingUp(const std::string& why, const OwnSlot& slot, int64_t count) {
        auto item = slot.find();
        if (!item) return {};
        return {why + "确定使用" + item->name + "x" + std::to_string(count) + "吗？", {use, slot, count}};
    }
    static void synthesize() { UIopenManager::Open({.type = "beibao", .index = 4, .action = MenuParams::OPEN}); }
    // Sends the command. The stack may have become smaller since the player was asked.
    static void use(const OwnSlot& slot, int64_t count) {
        if (auto item = slot.find())
            SendEvent(Events::s_useitem, slot, static_cast<int32_t>(std::min<int64_t>(count, item->counts)));
    }

    static constexpr int32_t levelTooHigh = 215504;
};

// The return scroll helps the player unless he already stands in the safe zone of the village. It also helps when his
// task asks him to use one.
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
