// Drinks and flees for the player, as he wants it when his life runs low.
#include "base/clock.h"
#include "base/lists.h"
#include "combat/Merchant.h"
#include "combat/messages.h"
#include "combat/potions.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemCount.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "world/events.h"
#include "world/leaving.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

using Item = Potions::Item;

constexpr int32_t dryScenes = 215186;
// Milliseconds until what was bought is here, and until the merchant is asked again who has refused.
constexpr int buyPause = 200, refusedPause = 5000;

bool isBattle() { return MapUtil::getScenceType() == 3; }
// Nor from where he would lose something: nobody can answer a question then.
bool mayFlee() {
    return !isBattle() && MapUtil::here() != MAP_TOLVEK && !MapUtil::isTower() && !MapUtil::isDuplicate() &&
           MapUtil::here() / 100 != MAP_SHENWEI / 100 && lossHere().empty();
}
bool isBelow(FuzhuDatacontrol::Setting setting) {
    return myself().hp * 100 < myself().maxhp * FuzhuDatacontrol::arr[setting];
}

struct ChiyaoControl : BaseControl {
    // A scroll is read once each time that his life falls: until the server has granted it, it is still wanted.
    bool needChuan = false, needBack = false;
    bool isBuying = false, isDrinking = false;
    double told = -1e9;  // of what he lacks
    int32_t scene = 0;   // that he has entered

    ChiyaoControl() {
        doLoop(500, &ChiyaoControl::autoHpAndBack);
        addEvent(Events::changemapmoster, [this] {
            constexpr int toHear = 1000;  // how it has ended, if he comes back to that
            if (scene != MapUtil::here()) {
                scene = MapUtil::here();
                doOnce(toHear, [] { warn(); });
            }
        });
        reply(useItem, [this](const ItemCount& used) {
            isDrinking = false;
            bool leadsHome = used.cid == ItemConst::CHUANSONG_CID;
            if (leadsHome || used.cid == ItemConst::RandomCS_CID) needChuan = false;  // he is about to leave this place
            if (!leadsHome) return;
            needBack = false;
            if (isBelow(FuzhuDatacontrol::autoBackHp)) Alert("生命垂危，回城卷轴把你带回了安全的地方");
        });
        reply(buyFromNpc, [this] { mayBuy(); });
        failed(buyFromNpc, [this] { doOnce(refusedPause, &ChiyaoControl::mayBuy); });
    }

    static void warn() {
        bool isOver = session<WayOut>().isOpen();
        if (!isOver && FuzhuDatacontrol::arr[FuzhuDatacontrol::autoYao] && !mayDrink()) Alert("这里不会自动喝药");
    }

    void autoHpAndBack() {
        if (!session<MapData>().sceneReady || myself().hp <= 0) return;
        autoAddHpMp();
        if (mayFlee()) autoAddhui();
    }

    static bool mayDrink() {
        bool isDry = any(split(language(dryScenes), ','),
                         [](std::string_view scene) { return scene == std::to_string(MapUtil::here()); });
        return !isDry && (!isBattle() || MapUtil::here() == Map_SangShi || MapUtil::here() == MAP_SHIJIEBOSS);
    }
    void autoAddHpMp() {
        const auto& settings = FuzhuDatacontrol::arr;
        if (!mayDrink() || !settings[FuzhuDatacontrol::autoYao] || !isBelow(FuzhuDatacontrol::HpValue)) return;
        if (Item potion = Potions::best(Potions::healing)) {
            if (!session<CoolManager>().isCool1()) drink(potion);
        } else if (MapUtil::here() != Map_SangShi) {
            openPack();
        }
    }
    // One after the other: only the answer tells whether he needs more, and brings what a pack holds. What is refused,
    // or lost, is tried again.
    void drink(const Item& item) {
        constexpr int answerTime = 3000;
        if (std::exchange(isDrinking, true)) return;
        doOnce(answerTime, [this] { isDrinking = false; });
        ItemDataManager::use(item);
    }
    // Potions come in packs, from the bag or from the merchant.
    void openPack() {
        if (Item pack = Potions::best("blood_gift")) return checkRoom() ? drink(pack) : void();
        int32_t best = Merchant::getYaoID();
        if (!best || !checkRoomForPack() || !buy(best, 1)) return;
        doOnce(buyPause, &ChiyaoControl::autoAddHpMp);
    }
    // One purchase after the other, and none while he trades or sorts his bag: he may have enough in it.
    bool buy(int32_t cid, int32_t count) {
        const auto& store = session<ItemDataManager>();
        if (isBuying || store.IsBagfall() || !store.greyed.empty() || !store.sorting.empty() || !checkMoney(cid, count))
            return false;
        return Merchant::buy(cid, count, Silently) && wait();
    }
    bool wait() {
        constexpr int answerTime = 15000;  // or else the link has swallowed it
        doOnce(answerTime, &ChiyaoControl::mayBuy);
        return isBuying = true;
    }
    void buyNpc(int32_t npc, int32_t cid, int32_t count) {
        if (isBuying || session<ItemDataManager>().IsBagfall()) return;
        SendEvent(Events::s_buynpcshop, ShopVo{.cid = cid, .npcid = npc, .conts = count});
        wait();
    }
    void mayBuy() { isBuying = false; }

    // All is tried again and again; he hears of it now and then.
    bool tells() const {
        constexpr double between = 15000;
        return CacheTimer::GetTimer() - told >= between;
    }
    bool orTell(bool has) {
        if (!has && tells()) told = CacheTimer::GetTimer();
        return has;
    }
    // A pile of scrolls is no need of his: he has just read the last one.
    bool checkMoney(int32_t cid, int32_t count) {
        const Value& ware = Merchant::wareOf(cid);
        auto has = [&](Tell tell) {
            return MoneyUtil::haveMoenyByType(ware.d("price") * count, ware.i("price_type"), tell, false);
        };
        return count > 1 ? has(Silently) : orTell(has(Tell{tells()}));
    }
    bool checkRoom() {
        const auto& items = session<ItemDataManager>();
        return orTell(tells() ? !items.isBagfallAndMessage() : !items.IsBagfall());
    }

    bool checkRoomForPack() {
        constexpr int32_t room = 7;
        bool has = !session<ItemDataManager>().IsBagfall(room);
        if (!has && tells()) Alert("背包至少要有" + std::to_string(room + 1) + "个空位，才能自动购买药水");
        return orTell(has);
    }

    // Below both thresholds the player reads the scroll for the way home, because that is safer. If the thresholds are
    // equal he reads the random one, and goes home only if he has none or has just read one.
    void autoAddhui() {
        using Fuzhu = FuzhuDatacontrol;
        bool isSafe = MapUtil::issafety(session<MapData>().currPoint),
             isEqual = Fuzhu::arr[Fuzhu::autoChuanHp] == Fuzhu::arr[Fuzhu::autoBackHp];
        bool mayLeap = !isSafe && !MapUtil::getScene().i("change") && isBelow(Fuzhu::autoChuanHp);
        bool mayGoHome = !isSafe && isBelow(Fuzhu::autoBackHp);
        if (!mayLeap) needChuan = true;
        if (!isBelow(Fuzhu::autoBackHp)) needBack = true;
        if (isEqual && mayLeap && (!needChuan || read(ItemConst::RandomCS_CID, Fuzhu::autoBuyChuan))) return;
        if (mayGoHome && needBack && read(ItemConst::CHUANSONG_CID, Fuzhu::autoBuyBack)) return;
        if (mayLeap && needChuan) read(ItemConst::RandomCS_CID, Fuzhu::autoBuyChuan);
    }
    // Or buys a pile of them, when he wants that.
    bool read(int32_t scroll, FuzhuDatacontrol::Setting buys) {
        const auto& store = session<ItemDataManager>();
        if (session<CoolManager>().isCool(scroll)) return false;
        for (const Item& item : store.getItemArrByItemCid(scroll))
            if (!store.isGrey(item->id)) {
                drink(item);
                return true;
            }
        if (FuzhuDatacontrol::arr[buys]) buy(scroll, Merchant::pile);
        return false;
    }
};

const Controller<ChiyaoControl> chiyaoControl;

const Offer<&ChiyaoControl::buyNpc> purchases("ItemDataManager");
struct Potion {
    int32_t cid;
    double value;
    int32_t id;  // where it lies
};
std::vector<Potion> getYao(std::string effect) {
    std::vector<Potion> all;
    for (const Item& item : Potions::all(effect)) all.push_back({item->cid, Potions::valueOf(*item), item->id});
    return all;
}
const OfferAs forScripts[] = {
    {"ItemDataManager.isAutoBuy", Told{[] { return session<ChiyaoControl>().isBuying; }}},
    {"ScriptViewUtil.getYao", getYao},
    {"ChiyaoControl.getYao", getYao},
    // Whether one can't be drunk as long as the other cools.
    {"ChiyaoControl.autoHuifu",
     [](int32_t one, int32_t other) {
         return Potions::effectOf(one) == Potions::healing && Potions::effectOf(other) == Potions::healing;
     }},
};

}  // namespace
