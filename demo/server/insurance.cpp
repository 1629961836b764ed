#include "Asked.h"
#include "Bag.h"
#include "Crime.h"
#include "Drop.h"
#include "features/forge/insurance/events.h"
#include "features/forge/insurance/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemUtil.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Scene.h"

namespace insurance {

using namespace demo;

const Value& rowOf(const ItemRecord& item) { return table("equip_baohu")[item.cid]; }

const OnCommand insure(Events::s_toubao, [](Role& role, const OwnSlot& slot, Count count) {
    constexpr int32_t fullyInsured = -2222, neverFalls = -2223;
    Bag& bag = role.get<Bag>();
    ItemRecord item = bag.at(usualSlot(role, slot));
    const Value& row = rowOf(item);
    auto equip = asEquip(item.make());
    if (!equip || !ItemUtil::mayFall(*equip)) throw Refused{neverFalls};
    if (count > row.i("maxcount") - item.jianding) throw Refused{fullyInsured};
    int32_t cost = 0;
    for (int32_t i = 0; i < count; ++i) cost += row["sub_num"][item.jianding + i].i();
    bag.spend(row.i("sub_item"), cost);
    item.jianding += count;
    bag.keep(item);
    return Insured{slot.told, item.jianding};
});

// Instead of an insured one an insurance goes.
void losePiece(Role& role, const Player& victor) {
    constexpr int32_t parts = 11;
    Player& player = role.get<Player>();
    Bag& bag = role.get<Bag>();
    std::vector<ItemRecord> worn;
    for (int32_t part = 1; part <= parts; ++part)
        if (const ItemRecord* item = bag.worn(part); item && ItemUtil::mayFall(*asEquip(item->make())))
            worn.push_back(*item);
    if (worn.empty()) return;
    ItemRecord lost = worn[static_cast<size_t>(pick(worn.size()))];
    if (lost.jianding > 0) {
        --lost.jianding;
        return bag.change(lost);
    }
    bag.take(lost.seq, 1, Went::Dropped);
    bag.changeWorn();
    dropItems(*player.scene, player.cell(), {lost}, victor.id);
}
// Whoever is killed by another player in the open loses a piece that he wears, and a murderer two.
const OnFall loses([](Role& role, Living& killer) {
    auto victor = killer.master();
    if (!victor || victor == &role.get<Player>() || !isInTheOpen(role)) return;
    for (int pieces = isRed(role) ? 2 : 1; pieces; --pieces) losePiece(role, *victor);
});

}  // namespace insurance
