// Insurance of equipment (投保): a player who is killed by another player loses a piece that isn't insured.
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
#include "screens/texts.h"

namespace insurance {

using namespace demo;

// The player insures a piece of equipment `times` times. Each insurance protects it once, and costs more than the one
// before. The field `jianding` of the item's record is the number of insurances that are left.
const OnCommand insure(Events::s_toubao, [](Role& role, const OwnSlot& slot, Count times) {
    constexpr int32_t neverFalls = -2223;
    Bag& bag = role.get<Bag>();
    ItemRecord item = bag.at(usualSlot(role, slot));
    const Value& terms = table("equip_baohu")[item.cid];
    auto equip = asEquip(item.make());
    if (!equip || !ItemUtil::mayFall(*equip)) throw Refused{neverFalls};
    if (times > terms.i("maxcount") - item.jianding) throw Refused{Texts::conditionsNotMet};
    int32_t price = 0;
    for (int32_t i = 0; i < times; ++i) price += terms["sub_num"][item.jianding + i].i();
    bag.spend(terms.i("sub_item"), price);
    item.jianding += times;
    bag.keep(item);
    return Insured{slot.told, item.jianding};
});

std::vector<ItemRecord> wornThatMayFall(const Bag& bag) {
    constexpr int32_t parts = 11;
    std::vector<ItemRecord> pieces;
    for (int32_t part = 1; part <= parts; ++part) {
        const ItemRecord* item = bag.worn(part);
        if (item && ItemUtil::mayFall(*asEquip(item->make()))) pieces.push_back(*item);
    }
    return pieces;
}

// A random piece of the player's equipment falls to the ground, where the victor can pick it up. An insured piece
// stays, and loses one of its insurances.
void losePiece(Role& role, const Player& victor) {
    const Player& player = role.get<Player>();
    Bag& bag = role.get<Bag>();
    std::vector<ItemRecord> pieces = wornThatMayFall(bag);
    if (pieces.empty()) return;
    ItemRecord lost = pieces[static_cast<size_t>(pick(pieces.size()))];
    if (lost.jianding > 0) {
        --lost.jianding;
        bag.change(lost);
        return;
    }
    bag.take(lost.seq, 1, Went::Dropped);
    bag.changeWorn();
    dropItems(*player.scene, player.cell(), {lost}, victor.id);
}

// A player who is killed by another player outside of dungeons and battles loses one piece of equipment. A murderer,
// whose name is red, loses two.
const OnFall killed([](Role& role, Living& killer) {
    auto victor = killer.master();
    if (!victor || victor == &role.get<Player>() || !isInTheOpen(role)) return;
    int pieces = isRed(role) ? 2 : 1;
    for (int i = 0; i < pieces; ++i) losePiece(role, *victor);
});

}  // namespace insurance
