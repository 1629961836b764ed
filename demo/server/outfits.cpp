#include "Bag.h"
#include "features/character/outfits/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"

namespace outfits {

using namespace demo;

constexpr int32_t notYet = -2101, unknown = -2222;

// First pieces for the bag, several at a time.
void exchange(Role& role, int32_t cid, int32_t count) {
    constexpr int32_t offeredType = 2, most = 999;
    const Value& row = table("shenzhuang_hc")[cid];
    Bag& bag = role.get<Bag>();
    if (row.i("show_type") != offeredType || table("item")[cid].i("equip_lvl") != 1 || count > most ||
        !hasReached(role, row.i("sfxianshi")))
        throw Refused{unknown};
    if (!bag.hasRoom(count)) throw Refused{Texts::bagFull};
    bag.spend(row.i("sub_item"), int64_t{row.i("sub_num")} * count);
    bag.give(cid, count, Came::Made);
}

// Equipment of his second and his third class is made for that one, whatever he is now.
bool isFor(const Role& role, const Value& row, int32_t job) {
    constexpr int32_t firstOfClasses = 4;
    const auto& classes = role.record.funArr;
    int32_t set = row.i("show_type") - firstOfClasses + 1;
    return set < 1 || (set < std::ssize(classes) && (!job || classes[static_cast<size_t>(set)] == job));
}
// There are two rings, and two bracelets.
int32_t freePlace(const Bag& bag, const Value& item, const Value& row) {
    int32_t part = item.i("part"), place = bag.placeOf(part, item.i("job"));
    bool isPair = row.i("show_type") > 3 && (part == 4 || part == 6);
    return isPair && bag.inSlot(place) && !bag.inSlot(place + 1) ? place + 1 : place;
}

// Makes the next piece out of what is worn, or the first one for a part. The first divine ones are exchanged.
const OnCommand make(makeOutfit, [](Role& role, int32_t cid, const OwnSlot& slot, int32_t count) {
    const Value &row = table("shenzhuang_hc")[cid], &item = table("item")[cid];
    if (row.isNull() || item.isNull()) throw Refused{unknown};
    if (count > 0) return exchange(role, cid, count);
    Bag& bag = role.get<Bag>();
    int32_t seq = usualSlot(role, slot);
    int32_t place = SequenceUtil::isBodySeq(seq) && bag.inSlot(seq) ? seq : freePlace(bag, item, row);
    const ItemRecord* worn = bag.inSlot(place);
    if (!isFor(role, row, item.i("job"))) throw Refused{unknown};
    bool follows = worn ? table("shenzhuang_hc")[worn->cid].i("nextid") == cid : item.i("equip_lvl") == 1;
    if (!follows || (!worn && EqConst::isShenZhuang(item.i("part")))) throw Refused{unknown};
    if (role.record.lvl < row.i("hecheng_lvl")) throw Refused{notYet};
    bag.spend(row.i("sub_item"), row.i("sub_num"));
    int32_t awakened = worn ? worn->qlvl : 0;
    bag.wearNew(cid, place);
    if (!awakened) return;
    ItemRecord made = bag.at(place);
    made.qlvl = awakened;
    bag.change(made);
});

// The whole outfit on show gives nothing; one goes and gets it.
const OnActivity onShow(XinHuoDongGanS::ShenZhuangId, OnActivity::never);

}  // namespace outfits
