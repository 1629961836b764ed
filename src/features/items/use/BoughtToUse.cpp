#include "features/items/use/BoughtToUse.h"

#include "combat/messages.h"
#include "features/items/bag/messages.h"
#include "features/mall/window/messages.h"
#include "gamedata/CoolManager.h"
#include "gamedata/ItemDataManager.h"
#include "screens/panels/room.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "velm/View.h"

BoughtToUse::BoughtToUse() {
    reply(gotItems, [this](const ItemsCame& push) {
        for (const CameItem& item : push.items)
            if (wanted_ && item.item.cid == wanted_) {
                came_ = std::exchange(wanted_, 0);
                return doLoop(100, &BoughtToUse::use);
            }
    });
    failed({buyFromNpc, buyInMall}, [this] { forget(); });
}

void BoughtToUse::isBuyCId(int32_t cid) {
    constexpr int untilItOpens = 500;
    wanted_ = cid;
    clearTimer(&BoughtToUse::watchShop);
    clearTimer(&BoughtToUse::forget);
    if (cid) doOnce(untilItOpens, &BoughtToUse::noteShop);
}

void BoughtToUse::noteShop() {
    auto open = openWindows();
    if (open.empty()) return;
    shop_ = open.back();
    doLoop(250, &BoughtToUse::watchShop);
}

void BoughtToUse::watchShop() {
    constexpr int toCome = 5000;
    auto shop = shop_.lock();
    if (shop && shop->scene()) return;
    clearTimer(&BoughtToUse::watchShop);
    doOnce(toCome, &BoughtToUse::forget);
}

// Healing potions wait for one another.
void BoughtToUse::use() {
    auto& cooling = session<CoolManager>();
    if (cooling.isCool(came_) || (CoolManager::autoHuifu(came_) && cooling.isCool1())) return;
    clearTimer(&BoughtToUse::use);
    if (auto item = session<ItemDataManager>().getVoByCid(came_)) ItemDataManager::use(item);
}

static const Controller<BoughtToUse> boughtToUse;
static const OfferAs onBlackboard[] = {
    {"GlobalVar.isBuyCId", Told{[] { return session<BoughtToUse>().isBuyCId(); }}},
    {"GlobalVar.isBuyCId=", [](std::optional<int32_t> cid) { session<BoughtToUse>().isBuyCId(cid.value_or(0)); }},
};
