#include "features/items/use/BoughtToUse.h"

#include "base/lists.h"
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
    // When the awaited item has come, the client tries to use it until its cooldown is over.
    reply(gotItems, [this](const ItemsCame& push) {
        auto isAwaited = [this](const CameItem& came) { return came.item.cid == awaited_; };
        if (!awaited_ || !any(push.items, isAwaited)) return;
        bought_ = awaited_;
        forget();
        doLoop(100, &BoughtToUse::use);
    });
    failed({buyFromNpc, buyInMall}, [this] { forget(); });
}

void BoughtToUse::isBuyCId(int32_t cid) {
    constexpr int openingTime = 500;
    awaited_ = cid;
    clearTimer(&BoughtToUse::watchShop);
    clearTimer(&BoughtToUse::forget);
    if (cid) doOnce(openingTime, &BoughtToUse::noteShop);
}

// Called when the script has opened the shop, which is then the topmost window. From now on it is checked whether the
// player has closed it.
void BoughtToUse::noteShop() {
    auto open = openWindows();
    if (open.empty()) return;
    shop_ = open.back();
    doLoop(250, &BoughtToUse::watchShop);
}

// When the player has closed the shop, the client waits a few seconds longer, because he may have bought the item just
// before.
void BoughtToUse::watchShop() {
    constexpr int deliveryTime = 5000;
    auto shop = shop_.lock();
    if (shop && shop->scene()) return;
    clearTimer(&BoughtToUse::watchShop);
    doOnce(deliveryTime, &BoughtToUse::forget);
}

// Uses the bought item when its cooldown is over. Healing potions also share a common cooldown.
void BoughtToUse::use() {
    auto& cooldowns = session<CoolManager>();
    bool isCommonCooldown = CoolManager::autoHuifu(bought_) && cooldowns.isCool1();
    if (cooldowns.isCool(bought_) || isCommonCooldown) return;
    clearTimer(&BoughtToUse::use);
    if (auto item = session<ItemDataManager>().getVoByCid(bought_)) ItemDataManager::use(item);
}

static const Controller<BoughtToUse> boughtToUse;
static const OfferAs onBlackboard[] = {
    {"GlobalVar.isBuyCId", Told{[] { return session<BoughtToUse>().isBuyCId(); }}},
    {"GlobalVar.isBuyCId=", [](std::optional<int32_t> cid) { session<BoughtToUse>().isBuyCId(cid.value_or(0)); }},
};
