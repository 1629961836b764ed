#include "Bag.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

using namespace demo;

namespace {

constexpr int32_t notYet = -2101, tooFew = -1403, unknown = -2222;

// First pieces for the bag, several at a time.
void exchange(Role& role, int32_t cid, int32_t count) {
    constexpr int32_t isOffered = 2, most = 999;
    const Value& row = table("shenzhuang_hc")[cid];
    Bag& bag = role.get<Bag>();
    if (row.i("show_type") != isOffered || table("item")[cid].i("equip_lvl") != 1 || count > most)
        throw Refused{unknown};
    if (!bag.hasRoom(count)) throw Refused{-1406};
    if (!bag.remove(row.i("sub_item"), int64_t{row.i("sub_num")} * count)) throw Refused{tooFew};
    bag.add(cid, count, Came::Made);
}

// Makes the first piece for a part, or the next one out of what is worn there.
const OnCommand make(102302, [](Role& role, int32_t cid, int32_t, int32_t count) {
    const Value &row = table("shenzhuang_hc")[cid], &item = table("item")[cid];
    if (row.isNull() || item.isNull()) throw Refused{unknown};
    if (count > 0) return exchange(role, cid, count);
    const ItemRecord* worn = role.get<Bag>().worn(item.i("part"));
    bool follows = worn ? table("shenzhuang_hc")[worn->cid].i("nextid") == cid : item.i("equip_lvl") == 1;
    if (!follows) throw Refused{unknown};
    if (role.record.lvl < row.i("hecheng_lvl")) throw Refused{notYet};
    if (!role.get<Bag>().remove(row.i("sub_item"), row.i("sub_num"))) throw Refused{tooFew};
    role.get<Bag>().wearNew(cid);
});

}  // namespace
