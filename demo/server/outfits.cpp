// Making equipment out of materials (合成): the divine outfit (神装), the soul equipment (魂装), and equipment for the
// second and the third class of a character. Each piece can be made into the next better one.
#include "Bag.h"
#include "features/character/outfits/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"

namespace outfits {

using namespace demo;

constexpr int32_t levelTooLow = -2101;
constexpr int32_t divineOutfit = 2, secondClassSet = 4;  // values of the column "show_type"

// Makes several pieces of the lowest level of the divine outfit, and puts them into the bag.
void makeForBag(Role& role, int32_t cid, int32_t count) {
    constexpr int32_t mostPieces = 999;
    const Value& row = table("shenzhuang_hc")[cid];
    bool isDivine = row.i("show_type") == divineOutfit;
    bool isLowest = table("item")[cid].i("equip_lvl") == 1;
    if (!isDivine || !isLowest || count > mostPieces) throw Refused{Texts::conditionsNotMet};
    if (!hasReached(role, row.i("sfxianshi"))) throw Refused{Texts::conditionsNotMet};
    Bag& bag = role.get<Bag>();
    if (!bag.hasRoom(count)) throw Refused{Texts::bagFull};
    bag.spend(row.i("sub_item"), int64_t{row.i("sub_num")} * count);
    bag.give(cid, count, Came::Made);
}

// Equipment for the second or the third class can be made as soon as the character has got this class, whichever one he
// plays at the moment. `job` is the class that the piece is for; 0 for all. Other equipment is for everybody.
bool hasClassFor(const Role& role, const Value& row, int32_t job) {
    const auto& classes = role.record.funArr;
    int32_t classIndex = row.i("show_type") - secondClassSet + 1;
    if (classIndex < 1) return true;
    if (classIndex >= std::ssize(classes)) return false;
    return !job || classes[static_cast<size_t>(classIndex)] == job;
}

// Returns the slot in which the player wears this kind of equipment. There are two slots for rings and for bracelets:
// if only the first one is taken, it returns the second one.
int32_t slotFor(const Bag& bag, const Value& item, const Value& row) {
    constexpr int32_t bracelet = 6, ring = 4;
    int32_t part = item.i("part"), slot = bag.placeOf(part, item.i("job"));
    bool isPair = row.i("show_type") >= secondClassSet && (part == ring || part == bracelet);
    bool isOnlySecondFree = bag.inSlot(slot) && !bag.inSlot(slot + 1);
    return isPair && isOnlySecondFree ? slot + 1 : slot;
}

// A worn piece can only be made into the next one. Without a worn piece the player begins with the lowest level. The
// lowest pieces of the divine outfit are only made for the bag.
bool canFollow(const ItemRecord* worn, int32_t cid, const Value& item) {
    if (worn) return table("shenzhuang_hc")[worn->cid].i("nextid") == cid;
    return item.i("equip_lvl") == 1 && !EqConst::isShenZhuang(item.i("part"));
}

// The player makes the piece `cid`, and wears it at once. It replaces the worn piece, and keeps its awakening level
// (启灵). With a count he makes pieces for his bag.
const OnCommand make(makeOutfit, [](Role& role, int32_t cid, const OwnSlot& ownSlot, int32_t count) {
    const Value &row = table("shenzhuang_hc")[cid], &item = table("item")[cid];
    if (row.isNull() || item.isNull()) throw Refused{Texts::conditionsNotMet};
    if (count > 0) {
        makeForBag(role, cid, count);
        return;
    }
    Bag& bag = role.get<Bag>();
    int32_t chosenSlot = usualSlot(role, ownSlot);
    bool isWornChosen = SequenceUtil::isBodySeq(chosenSlot) && bag.inSlot(chosenSlot);
    int32_t slot = isWornChosen ? chosenSlot : slotFor(bag, item, row);
    const ItemRecord* worn = bag.inSlot(slot);
    if (!hasClassFor(role, row, item.i("job")) || !canFollow(worn, cid, item)) throw Refused{Texts::conditionsNotMet};
    if (role.record.lvl < row.i("hecheng_lvl")) throw Refused{levelTooLow};
    bag.spend(row.i("sub_item"), row.i("sub_num"));
    int32_t awakeningLevel = worn ? worn->qlvl : 0;
    bag.wearNew(cid, slot);
    if (!awakeningLevel) return;
    ItemRecord newPiece = bag.at(slot);
    newPiece.qlvl = awakeningLevel;
    bag.change(newPiece);
});

// The page of this activity only shows the whole outfit. It has no rewards.
const OnActivity onShow(XinHuoDongGanS::ShenZhuangId, OnActivity::never);

}  // namespace outfits
