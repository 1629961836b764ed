// The furnace (熔炼): the player melts equipment for points, which raise the level of the furnace, and for money, with
// which he buys items in its shop. Higher levels open more pages of the shop.
#include "Bag.h"
#include "base/lists.h"
#include "features/forge/ronglian/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace furnace {

using namespace demo;

constexpr int32_t ingots = 1;

const Value& rules(const char* part) { return table("back_ronglian")[part]; }

struct Furnace {
    static constexpr const char* saved = "furnace";
    template <class S> void body(S& s) { s(record.jifen, record.lvl, record.money, record.shopDic); }

    // Adds points, and returns true if the furnace has reached a higher level. Each level uses up the points that it
    // needs. Levels are counted from 0.
    bool gain(int32_t points) {
        int32_t levelBefore = record.lvl, highestLevel = static_cast<int32_t>(rules("level").size()) - 1;
        record.jifen += points;
        while (record.lvl < highestLevel) {
            int32_t neededPoints = rules("level")[record.lvl].i("point");
            if (record.jifen < neededPoints) break;
            record.jifen -= neededPoints;
            ++record.lvl;
        }
        return record.lvl > levelBefore;
    }
    // Returns how often the player has bought an item of the shop: the entry `entry` on the page `pageIndex`. The
    // caller can change the number. If the player has never bought the item, an entry with 0 is added.
    int32_t& boughtOf(int32_t pageIndex, int32_t entry) {
        auto& pages = record.shopDic;
        if (!findIn(pages, pageIndex, &FurnaceRecord::Page::index)) pages.push_back({pageIndex, {}});
        auto& counts = findIn(pages, pageIndex, &FurnaceRecord::Page::index)->bought;
        if (!findIn(counts, entry, &FurnaceRecord::Count::key)) counts.push_back({entry, 0});
        return findIn(counts, entry, &FurnaceRecord::Count::key)->count;
    }

    FurnaceRecord record;
};

const OnCommand record(askFurnace, [](Role& role) { return role.get<Furnace>().record; });

// Returns the points and the money that the player gets for melting the item, as a list. The list is empty for items
// that can't be melted.
const Value& yieldOf(int32_t cid) { return table("item")[cid]["ronglian"]; }

// Refuses items that can't be melted, and more than five at once.
void checkItems(Role& role, const std::vector<SlotCount>& slots) {
    constexpr size_t mostItems = 5;
    if (slots.empty() || slots.size() > mostItems) throw Refused{Texts::conditionsNotMet};
    for (const SlotCount& slot : slots) {
        const ItemRecord& item = role.get<Bag>().at(usualSlot(role, slot.id));
        if (!yieldOf(item.cid).size()) throw Refused{Texts::conditionsNotMet};
    }
}

// Melts items into points and money. The player chooses a kind of fire: hotter ones yield more, but cost ingots.
// Returns 1 if the furnace has reached a higher level, otherwise 0.
const OnCommand smelt(smeltItems, [](Role& role, const Smelting& wanted) {
    mustRun(role, ActivityVO::Smelting);
    Bag& bag = role.get<Bag>();
    const Value& fire = rules("fire")[wanted.type];
    if (fire.isNull()) throw Refused{Texts::conditionsNotMet};
    checkItems(role, wanted.items);
    int32_t price = fire.i("sub_num"), pointsPercent = fire.i("point_rate"), moneyPercent = fire.i("money_rate");
    bag.mustHave(ingots, price);

    Furnace& furnace = role.get<Furnace>();
    int32_t points = 0;
    for (const ItemRecord& item : bag.take(wanted.items, Went::HandedIn)) {
        const Value& yield = yieldOf(item.cid);  // the points and the money for one item
        points += yield[0].i() * item.counts * pointsPercent / 100;
        furnace.record.money += yield[1].i() * item.counts * moneyPercent / 100;
    }
    bag.spend(ingots, price);
    return int32_t{furnace.gain(points)};
});

// Buys items in the shop of the furnace. `wanted.count` is how often the player buys the entry. The columns of a page
// have for each entry its price ("sub_num"), how many items it contains ("item_num") and how often it can be bought
// ("limit_num").
const OnCommand buy(buyFromFurnace, [](Role& role, const FurnacePurchase& wanted) {
    mustRun(role, ActivityVO::Smelting);
    Furnace& furnace = role.get<Furnace>();
    const Value& page = rules("shop")[wanted.page];
    const Value& item = page["shop_item"][wanted.entry];
    bool isPageOpen = furnace.record.lvl + 1 >= page.i("level");  // the table counts levels from 1
    if (item.isNull() || wanted.count <= 0 || !isPageOpen) throw Refused{Texts::conditionsNotMet};
    int32_t& bought = furnace.boughtOf(wanted.page, wanted.entry);
    int32_t purchasesLeft = page["limit_num"][wanted.entry].i() - bought;
    int64_t price = int64_t{page["sub_num"][wanted.entry].i()} * wanted.count;
    if (wanted.count > purchasesLeft || price > furnace.record.money) throw Refused{Texts::conditionsNotMet};
    int64_t itemCount = int64_t{page["item_num"][wanted.entry].i()} * wanted.count;
    role.get<Bag>().pack(item.i(), itemCount, Came::Bought);
    bought += wanted.count;
    furnace.record.money -= static_cast<int32_t>(price);
});

}  // namespace furnace
