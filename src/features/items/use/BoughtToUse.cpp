#include "features/items/use/BoughtToUse.h"

#include "features/items/bag/messages.h"
#include "gamedata/CoolManager.h"
#include "gamedata/ItemDataManager.h"
#include "script/Offer.h"
#include "script/registry.h"

BoughtToUse::BoughtToUse() {
    reply(800121, [this](const ItemsCame& push) {
        for (const CameItem& item : push.items)
            if (isBuyCId && item.item.cid == isBuyCId) return came(std::exchange(isBuyCId, 0));
    });
    for (int32_t purchase : {500307, 502902}) failed(purchase, [this] { isBuyCId = 0; });
}

// Once it has cooled down.
void BoughtToUse::came(int32_t cid) {
    double wait = std::max(session<CoolManager>().timeover(cid), 0.);
    doOnce(static_cast<int>(wait), [cid] {
        if (auto item = session<ItemDataManager>().getVoByCid(cid)) ItemDataManager::use(item);
    });
}

static const Controller<BoughtToUse> boughtToUse;
static const OfferAs onBlackboard[] = {
    {"GlobalVar.isBuyCId", &BoughtToUse::isBuyCId},
    {"GlobalVar.isBuyCId=", [](std::optional<int32_t> cid) { session<BoughtToUse>().isBuyCId = cid.value_or(0); }},
};
