/*
 * Works out which piece the player can make next for a body part, and whether he has what it
 * takes. nextOf() takes the kind of piece from the row of the worn piece, or else from the
 * collected first pieces. canMake() then checks level and materials, and isWaiting() joins the two
 * for one part or a whole kind. The red dots and most of the functions for scripts build on these
 * checks. Of the data used here, only the list of first pieces is kept between calls.
 */
#include "features/character/outfits/ShenZhuangControl.h"

#include "features/character/outfits/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"

namespace {

// The numbers of the body parts of each kind, in the order of ShenZhuangControl::Kind.
constexpr int32_t hat = 62;
// Both ends belong to the range, so {hat, hat} is a single part.
struct PartRange {
    int32_t first, last;
};
// Indexed by the value of Kind, so the entries must stay in the order of the enum.
const std::vector<PartRange> partsOfKind[] = {{{20, 30}, {hat, hat}}, {{31, 40}}, {{1, 11}}, {{1, 11}, {71, 76}}};

using Kind = ShenZhuangControl::Kind;
// The index of the class that wears this kind. The outfits are worn with all classes, and belong to index 0.
size_t classIndexOf(Kind kind) { return kind < Kind::Second ? 0 : static_cast<size_t>(kind) - 1; }

// A piece that isn't made from a worse one. `sex` and `job` are 0 if everybody can wear it.
struct FirstPiece {
    int32_t cid, type, part, sex, job;

    // The caller must first make sure that funArr has an entry for the class of this kind, because
    // a piece with a job reads it without a check.
    bool isFor(int32_t wantedPart, Kind kind) const {
        if (part != wantedPart || !isOfKind(kind)) return false;
        bool fitsSex = !sex || sex == myself().gender;
        return fitsSex && (!job || job == session<UserData>().funArr[classIndexOf(kind)]);
    }

private:
    // Divine and Soul accept the same types here; only the part tells their pieces apart.
    bool isOfKind(Kind kind) const {
        constexpr int32_t soldInShop = 2, notSold = 3, forSecondClass = 4;
        if (kind < Kind::Second) return type == soldInShop || type == notSold;
        // Second gives 4 + 2 - 2 = 4, and Third gives 4 + 3 - 2 = 5.
        return type == forSecondClass + kind - Kind::Second;
    }
};
// All first pieces. They are collected once, because the table is long.
struct FirstPieces : Owner {
    std::vector<FirstPiece> pieces;

    FirstPieces() {
        for (const Value::Field& row : table("shenzhuang_hc").fields()) {
            const Value& item = table("item")[row.key.s()];
            if (item.i("equip_lvl") != 1) continue;
            pieces.push_back({row.key.i(), row.value.i("show_type"), item.i("part"), item.i("sex"), item.i("job")});
        }
    }
};

}  // namespace

static const Refusal making(ByCode, {makeOutfit});

const Value& ShenZhuangControl::rowOf(int32_t cid) { return table("shenzhuang_hc")[cid]; }

// Divine and Soul pieces are found by part alone. The classes share part numbers, so the offset of
// the class is added to get the slot. The result is null if the slot holds something other than
// equipment.
std::shared_ptr<const EquipVO> ShenZhuangControl::wornAt(int32_t part, Kind kind) {
    auto& items = session<ItemDataManager>();
    if (kind < Second) return items.getDataByPart(part);
    int32_t slot = SequenceUtil::funSeqArr[classIndexOf(kind)] + part;
    return std::dynamic_pointer_cast<const EquipVO>(items.getByserProvse(slot));
}

// The first match in the order of the table wins.
static int32_t firstPieceFor(int32_t part, Kind kind) {
    for (const FirstPiece& piece : session<FirstPieces>().pieces)
        if (piece.isFor(part, kind)) return piece.cid;
    return 0;
}

// The size check comes first because the steps below rely on the class being there: Third has
// index 2 and needs three entries in funArr. A worn piece settles the answer, even if its nextid
// is 0; first pieces count only for an empty part.
int32_t ShenZhuangControl::nextOf(int32_t part, Kind kind) {
    if (session<UserData>().funArr.size() <= classIndexOf(kind)) return 0;
    if (auto worn = wornAt(part, kind)) return rowOf(worn->cid).i("nextid");
    if (int32_t first = firstPieceFor(part, kind)) return first;
    // Rings and gloves are worn in pairs. Most pieces are listed for the first of the two parts only.
    constexpr int32_t secondOfPairs[] = {5, 7, 35, 37};
    // For example, part 5 without a first piece of its own gets the one listed for part 4.
    return has(secondOfPairs, part) ? firstPieceFor(part - 1, kind) : 0;
}

bool ShenZhuangControl::canMake(int32_t cid) {
    const Value& row = rowOf(cid);
    // A cid of 0, which nextOf() returns for "none", ends the test before level and materials are
    // looked at.
    return cid && hasReached(row.i("hecheng_lvl")) && Needed(row).isThere();
}

bool ShenZhuangControl::isWaiting(int32_t part, Kind kind) {
    bool isFirstDivinePiece = kind == Divine && !wornAt(part);  // only the shop has it
    return !isFirstDivinePiece && canMake(nextOf(part, kind));
}

bool ShenZhuangControl::isWaiting(Kind kind) {
    for (auto [first, last] : partsOfKind[kind])
        for (int32_t part = first; part <= last; ++part)
            if (isWaiting(part, kind)) return true;
    return false;
}

namespace {

// The numbers 0 to 2 match the first three tabs of the window "rongzhuang"; the shop registers
// number 3 under the same name.
const RedDot divine("rongzhuang", 0, [] { return ShenZhuangControl::isWaiting(ShenZhuangControl::Divine); });
const RedDot soul("rongzhuang", 1, [] { return ShenZhuangControl::isWaiting(ShenZhuangControl::Soul); });
const RedDot classes("rongzhuang", 2, [] {
    return ShenZhuangControl::isWaiting(ShenZhuangControl::Second) ||
           ShenZhuangControl::isWaiting(ShenZhuangControl::Third);
});
const Controller<ShenZhuangControl> shenZhuangControl;

// For scripts.
template <ShenZhuangControl::Kind... kinds> bool isWaiting() { return (ShenZhuangControl::isWaiting(kinds) || ...); }
bool canWear(const FirstPiece& piece) {
    // Soul can be left out, because it has the same types and class index as Divine. The size
    // check must stay in front of isFor().
    return any(std::array{Kind::Divine, Kind::Second, Kind::Third}, [&](Kind kind) {
        return classIndexOf(kind) < session<UserData>().funArr.size() && piece.isFor(piece.part, kind);
    });
}
// The rows of all first pieces that the player can wear.
std::vector<Value> getShopArr() {
    std::vector<Value> rows;
    for (const FirstPiece& piece : session<FirstPieces>().pieces) {
        if (!canWear(piece)) continue;
        rows.push_back(ShenZhuangControl::rowOf(piece.cid));
        // The shop's list item reads the kind of piece from "id" when a script hands it such a
        // row.
        rows.back().set("id", piece.cid);
    }
    return rows;
}
const OfferAs outfits[] = {
    {"ShenZhuangControl.getShopArr", getShopArr},
    {"ShenZhuangControl.s_hecheng",
     [](int32_t cid, OwnSlot worn, int32_t count) { session<ShenZhuangControl>().make(cid, worn, count); }, 0},
    {"ShenZhuangControl.canUp",
     [](int32_t cid) { return ShenZhuangControl::canMake(ShenZhuangControl::rowOf(cid).i("nextid")); }},
    {"ShenZhuangControl.tishi", Told{[] { return RedDot::isOn("rongzhuang", 0); }}},
    {"ShenZhuangControl.huntishi", Told{isWaiting<Kind::Soul>}},
    {"ShenZhuangControl.juetishi", Told{isWaiting<Kind::Second>}},
    {"ShenZhuangControl.luntishi", Told{isWaiting<Kind::Third>}},
    {"ShenZhuangControl.duihuanTishi", Told{[] { return RedDot::isOn("rongzhuang", 3); }}},
    {"ShenZhuangControl.getTishi", [] { return RedDot::isOn("rongzhuang"); }},
};

}  // namespace
