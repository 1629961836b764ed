#include "features/items/use/BoughtToUse.h"

#include "features/items/bag/messages.h"
#include "gamedata/CoolManager.h"
#include "gamedata/ItemDataManager.h"
#include "screens/panels/room.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/registry.h"

BoughtToUse::BoughtToUse() {
    reply(800121, [this](const ItemsCame& push) {
        for (const CameItem& item : push.items)
            if (isBuyCId && item.item.cid == isBuyCId) {
                came_ = std::exchange(isBuyCId, 0);
                return doLoop(100, &BoughtToUse::use);
            }
    });
    for (int32_t purchase : {500307, 502902}) failed(purchase, [this] { forget(); });
    // Behind a question that has closed it comes soon, or he has said no.
    follow(*this, [] { return openWindows().size(); }).tell([this](size_t open) {
        constexpr int toCome = 5000;
        if (open < std::exchange(open_, open)) doOnce(toCome, &BoughtToUse::forget);
    });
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
    {"GlobalVar.isBuyCId", &BoughtToUse::isBuyCId},
    {"GlobalVar.isBuyCId=", [](std::optional<int32_t> cid) { session<BoughtToUse>().isBuyCId = cid.value_or(0); }},
};
