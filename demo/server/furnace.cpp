#include "Bag.h"
#include "features/forge/ronglian/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"

namespace furnace {

using namespace demo;

constexpr int32_t ingots = 1, refused = -2222;

const Value& rules(const char* part) { return table("back_ronglian")[part]; }

struct Furnace {
    static constexpr const char* saved = "furnace";
    template <class S> void body(S& s) { s(record.jifen, record.lvl, record.money, record.shopDic); }

    // True when it has reached another level.
    bool gain(int32_t points) {
        int32_t before = record.lvl, last = static_cast<int32_t>(rules("level").size()) - 1;
        record.jifen += points;
        while (record.lvl < last) {
            int32_t needed = rules("level")[record.lvl].i("point");
            if (record.jifen < needed) break;
            record.jifen -= needed;
            ++record.lvl;
        }
        return record.lvl > before;
    }
    int32_t& boughtOf(int32_t page, int32_t entry) {
        auto known = std::ranges::find(record.shopDic, page, &FurnaceRecord::Page::index);
        if (known == record.shopDic.end()) known = record.shopDic.insert(known, {page, {}});
        auto& bought = known->bought;
        auto count = std::ranges::find(bought, entry, &FurnaceRecord::Count::key);
        return (count == bought.end() ? *bought.insert(count, {entry, 0}) : *count).count;
    }

    FurnaceRecord record;
};

const OnCommand record(askFurnace, [](Role& role) { return role.get<Furnace>().record; });

const OnCommand smelt(smeltItems, [](Role& role, const Smelting& wanted) {
    constexpr size_t most = 5;
    mustRun(role, ActivityVO::Smelting);
    Bag& bag = role.get<Bag>();
    const Value& fire = rules("fire")[wanted.type];
    if (fire.isNull() || wanted.items.empty() || wanted.items.size() > most) throw Refused{refused};
    for (const SlotCount& one : wanted.items)
        if (!table("item")[bag.at(usualSlot(role, one.id)).cid]["ronglian"].size()) throw Refused{refused};
    int32_t cost = fire.i("sub_num");
    bag.mustHave(ingots, cost);

    Furnace& furnace = role.get<Furnace>();
    int32_t points = 0;
    for (const ItemRecord& burnt : bag.take(wanted.items, Went::HandedIn)) {
        const Value& yield = table("item")[burnt.cid]["ronglian"];
        points += yield[0].i() * burnt.counts * fire.i("point_rate") / 100;
        furnace.record.money += yield[1].i() * burnt.counts * fire.i("money_rate") / 100;
    }
    bag.spend(ingots, cost);
    return int32_t{furnace.gain(points)};
});

const OnCommand buy(buyFromFurnace, [](Role& role, const FurnacePurchase& wanted) {
    mustRun(role, ActivityVO::Smelting);
    Furnace& furnace = role.get<Furnace>();
    const Value& page = rules("shop")[wanted.page];
    const Value& item = page["shop_item"][wanted.entry];
    if (item.isNull() || wanted.count <= 0 || furnace.record.lvl + 1 < page.i("level")) throw Refused{refused};
    int32_t& bought = furnace.boughtOf(wanted.page, wanted.entry);
    int64_t cost = int64_t{page["sub_num"][wanted.entry].i()} * wanted.count;
    if (wanted.count > page["limit_num"][wanted.entry].i() - bought || cost > furnace.record.money)
        throw Refused{refused};
    role.get<Bag>().pack(item.i(), int64_t{page["item_num"][wanted.entry].i()} * wanted.count, Came::Bought);
    bought += wanted.count;
    furnace.record.money -= static_cast<int32_t>(cost);
});

}  // namespace furnace
