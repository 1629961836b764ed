// Drinks potions and reads scrolls for the player when the life of his role is low. His settings say when.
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

constexpr int32_t scenesWithoutPotions = 215186;  // a text that lists the ids of these scenes
// Milliseconds: until a purchase is in the bag, and until the merchant is asked again after he has refused.
constexpr int buyPause = 200, refusedPause = 5000;

bool isBattle() {
    constexpr int battleScene = 3;
    return MapUtil::getScenceType() == battleScene;
}
// True if the role may flee with a scroll. It may not where scrolls don't work, nor where the player would lose
// something by leaving. Normally the game asks him first, but he has no time for a question while his role is dying.
bool mayFlee() {
    bool isBound = isBattle() || MapUtil::here() == MAP_TOLVEK || MapUtil::isTower() || MapUtil::isDuplicate() ||
                   MapUtil::here() / 100 == MAP_SHENWEI / 100;
    return !isBound && lossHere().empty();
}
// True if the life of the role is below the percentage that the player has set.
bool isBelow(FuzhuDatacontrol::Setting setting) {
    return myself().hp * 100 < myself().maxhp * FuzhuDatacontrol::arr[setting];
}

struct ChiyaoControl : BaseControl {
    // True while the role may read a scroll of this kind automatically. It reads only one each time that its life falls
    // below the limit: the flag is cleared when the server has accepted a scroll, and set again when the life is above
    // the limit.
    bool mayReadRandomScroll = false, mayReadHomeScroll = false;
    bool isBuying = false, isDrinking = false;  // waits for the server's answer
    double toldAt = -1e9;                       // frame clock when the player was told last that something is missing
    int32_t scene = 0;                          // the scene that the player has entered last

    // Looks twice a second whether the role needs a potion or a scroll, and hears the server's answers.
    ChiyaoControl() {
        doLoop(500, &ChiyaoControl::autoHpAndBack);
        // Warns the player in each new scene if potions aren't used there. During the pause the server can first say
        // whether the battle there is already over.
        addEvent(Events::changemapmoster, [this] {
            constexpr int pause = 1000;
            if (scene == MapUtil::here()) return;
            scene = MapUtil::here();
            doOnce(pause, [] { warn(); });
        });
        reply(useItem, *this, &ChiyaoControl::used);
        // If the merchant refuses the purchase, the next attempt is only possible after a pause.
        reply(buyFromNpc, [this] { purchaseEnded(); });
        failed(buyFromNpc, [this] { doOnce(refusedPause, &ChiyaoControl::purchaseEnded); });
    }

    // The server has accepted a potion or a scroll.
    void used(const ItemCount& item) {
        isDrinking = false;
        bool leadsHome = item.cid == ItemConst::CHUANSONG_CID, leadsToRandomPlace = item.cid == ItemConst::RandomCS_CID;
        if (leadsHome || leadsToRandomPlace) mayReadRandomScroll = false;
        if (!leadsHome) return;
        mayReadHomeScroll = false;
        if (isBelow(FuzhuDatacontrol::autoBackHp)) Alert("生命垂危，回城卷轴把你带回了安全的地方");
    }

    static void warn() {
        bool isBattleOver = session<WayOut>().isOpen(), wantsPotions = FuzhuDatacontrol::arr[FuzhuDatacontrol::autoYao];
        if (!isBattleOver && wantsPotions && !mayDrink()) Alert("这里不会自动喝药");
    }

    void autoHpAndBack() {
        if (!session<MapData>().sceneReady || myself().hp <= 0) return;
        autoAddHpMp();
        if (mayFlee()) autoAddhui();
    }

    // True if the role may drink potions automatically in this scene.
    static bool mayDrink() {
        auto isHere = [](std::string_view listed) { return listed == std::to_string(MapUtil::here()); };
        if (any(split(language(scenesWithoutPotions), ','), isHere)) return false;
        return !isBattle() || MapUtil::here() == Map_SangShi || MapUtil::here() == MAP_SHIJIEBOSS;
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
    // Uses a potion, a pack of potions or a scroll, and waits for the answer before the next one: only then the client
    // knows the new life and the contents of the pack. Without an answer it tries again after some seconds.
    void drink(const Item& item) {
        constexpr int longestWait = 3000;
        if (isDrinking) return;
        isDrinking = true;
        doOnce(longestWait, [this] { isDrinking = false; });
        ItemDataManager::use(item);
    }
    // Opens a pack of potions from the bag, or else buys one from the merchant.
    void openPack() {
        if (Item pack = Potions::best("blood_gift")) {
            if (checkRoom()) drink(pack);
            return;
        }
        int32_t ware = Merchant::getYaoID();
        if (!ware || !checkRoomForPack() || !buy(ware, 1)) return;
        doOnce(buyPause, &ChiyaoControl::autoAddHpMp);
    }
    // Returns true if the order was sent. Nothing is bought while another purchase is under way, and while the player
    // trades or sorts his bag, because the client doesn't know then what he will have.
    bool buy(int32_t cid, int32_t count) {
        const auto& store = session<ItemDataManager>();
        bool isBagChanging = !store.greyed.empty() || !store.sorting.empty();
        if (isBuying || store.IsBagfall() || isBagChanging || !checkMoney(cid, count)) return false;
        if (!Merchant::buy(cid, count, Silently)) return false;
        waitForPurchase();
        return true;
    }
    // Prevents further purchases until the server has answered. If no answer comes, as after a lost connection, the
    // next purchase is possible after 15 seconds.
    void waitForPurchase() {
        constexpr int longestWait = 15000;
        doOnce(longestWait, &ChiyaoControl::purchaseEnded);
        isBuying = true;
    }
    void buyNpc(int32_t npc, int32_t cid, int32_t count) {
        if (isBuying || session<ItemDataManager>().IsBagfall()) return;
        SendEvent(Events::s_buynpcshop, ShopVo{.cid = cid, .npcid = npc, .conts = count});
        waitForPurchase();
    }
    void purchaseEnded() { isBuying = false; }

    // True if the player may be told again that something is missing. The game tries to drink or to buy every half
    // second, and he shouldn't be told each time.
    bool mayTell() const {
        constexpr double pause = 15000;
        return CacheTimer::GetTimer() - toldAt >= pause;
    }
    // Called after a check that has told the player if something was missing. Keeps the time in that case, and returns
    // `isThere`.
    bool checked(bool isThere) {
        if (!isThere && mayTell()) toldAt = CacheTimer::GetTimer();
        return isThere;
    }
    // True if the player can pay. He isn't told that he can't pay for several scrolls, because he has just used one
    // and doesn't need more at once.
    bool checkMoney(int32_t cid, int32_t count) {
        const Value& ware = Merchant::wareOf(cid);
        double price = ware.d("price") * count;
        int32_t currency = ware.i("price_type");
        if (count > 1) return MoneyUtil::haveMoenyByType(price, currency, Silently, false);
        return checked(MoneyUtil::haveMoenyByType(price, currency, Tell{mayTell()}, false));
    }
    bool checkRoom() {
        const auto& items = session<ItemDataManager>();
        bool isFull = mayTell() ? items.isBagfallAndMessage() : items.IsBagfall();
        return checked(!isFull);
    }

    bool checkRoomForPack() {
        constexpr int32_t room = 7;
        bool hasRoom = !session<ItemDataManager>().IsBagfall(room);
        if (!hasRoom && mayTell()) Alert("背包至少要有" + std::to_string(room + 1) + "个空位，才能自动购买药水");
        return checked(hasRoom);
    }

    // Reads a scroll that takes the role out of danger. There are two kinds, each with its own limit for the life: one
    // leads home, the other to a random place in the scene. Below both limits the role goes home, because that is
    // safer. If the limits are equal, the scroll to a random place comes first.
    void autoAddhui() {
        using Fuzhu = FuzhuDatacontrol;
        bool isInDanger = !MapUtil::issafety(session<MapData>().currPoint);
        bool allowsRandomPlace = !MapUtil::getScene().i("change");
        bool needsRandomPlace = isInDanger && allowsRandomPlace && isBelow(Fuzhu::autoChuanHp);
        bool needsHome = isInDanger && isBelow(Fuzhu::autoBackHp);
        if (!needsRandomPlace) mayReadRandomScroll = true;
        if (!isBelow(Fuzhu::autoBackHp)) mayReadHomeScroll = true;
        bool hasEqualLimits = Fuzhu::arr[Fuzhu::autoChuanHp] == Fuzhu::arr[Fuzhu::autoBackHp];
        if (hasEqualLimits && needsRandomPlace) {
            if (!mayReadRandomScroll) return;  // the last scroll has just been read
            if (read(ItemConst::RandomCS_CID, Fuzhu::autoBuyChuan)) return;
        }
        if (needsHome && mayReadHomeScroll && read(ItemConst::CHUANSONG_CID, Fuzhu::autoBuyBack)) return;
        if (needsRandomPlace && mayReadRandomScroll) read(ItemConst::RandomCS_CID, Fuzhu::autoBuyChuan);
    }
    // Reads a scroll from the bag and returns true. Returns false while such scrolls cool down, and when there is none.
    // In that case a pile of them is bought if the setting `buys` is on.
    bool read(int32_t scroll, FuzhuDatacontrol::Setting buys) {
        const auto& store = session<ItemDataManager>();
        if (session<CoolManager>().isCool(scroll)) return false;
        for (const Item& item : store.getItemArrByItemCid(scroll)) {
            if (store.isGrey(item->id)) continue;  // offered in a trade
            drink(item);
            return true;
        }
        if (FuzhuDatacontrol::arr[buys]) buy(scroll, Merchant::pile);
        return false;
    }
};

const Controller<ChiyaoControl> chiyaoControl;

const Offer<&ChiyaoControl::buyNpc> purchases("ItemDataManager");
// A potion in the bag, as scripts see it.
struct Potion {
    int32_t cid;
    double value;
    int32_t id;  // of the item in the bag
};
std::vector<Potion> getYao(std::string effect) {
    std::vector<Potion> potions;
    for (const Item& item : Potions::all(effect)) potions.push_back({item->cid, Potions::valueOf(*item), item->id});
    return potions;
}
const OfferAs forScripts[] = {
    {"ItemDataManager.isAutoBuy", Told{[] { return session<ChiyaoControl>().isBuying; }}},
    {"ScriptViewUtil.getYao", getYao},
    {"ChiyaoControl.getYao", getYao},
    // True if both items are healing potions. These cool down together.
    {"ChiyaoControl.autoHuifu",
     [](int32_t first, int32_t second) {
         return Potions::effectOf(first) == Potions::healing && Potions::effectOf(second) == Potions::healing;
     }},
};

}  // namespace
