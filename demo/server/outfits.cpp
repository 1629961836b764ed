#include "Bag.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

using namespace demo;

namespace {

constexpr int32_t notYet = -2101, tooFew = -1403, unknown = -2222;

// Makes the first piece for a part, or the next one out of what is worn there.
const OnCommand make(102302, [](Role& role, int32_t cid, int32_t, int32_t) {
    const Value &row = table("shenzhuang_hc")[cid], &item = table("item")[cid];
    if (row.isNull() || item.isNull()) throw Refused{unknown};
    const ItemRecord* worn = role.get<Bag>().worn(item.i("part"));
    bool follows = worn ? table("shenzhuang_hc")[worn->cid].i("nextid") == cid : item.i("equip_lvl") == 1;
    if (!follows) throw Refused{unknown};
    if (role.record.lvl < row.i("hecheng_lvl")) throw Refused{notYet};
    if (!role.get<Bag>().remove(row.i("sub_item"), row.i("sub_num"))) throw Refused{tooFew};
    role.get<Bag>().wearNew(cid);
});

}  // namespace
