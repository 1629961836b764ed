// Washing (洗练): each part of the equipment has three random attributes. Washing draws new ones, which the player can
// take in place of the old ones; locked attributes stay. In a WashRow `zsuo` and `zzhi` are the kind and the value of
// the present attribute, `ysuo` and `yzhi` those that the last washing has drawn, and `jia` is 1 if the row is locked.
#include "Bag.h"
#include "Deeds.h"
#include "Drop.h"
#include "features/forge/inheritance/messages.h"
#include "features/forge/washing/events.h"
#include "features/forge/washing/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Strength.h"
#include "Lots.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "Operations.h"
#include "Scene.h"
#include "screens/texts.h"

namespace washing {

using namespace demo;

constexpr size_t rowsOfPart = 3;

struct Washing {
    static constexpr const char* saved = "washing";
    explicit Washing(Role&) {
        for (const Value::Field& field : table("xilian").fields())
            parts.push_back({Value(field.name()).i(), std::vector<WashRow>(rowsOfPart)});
    }
    template <class S> void body(S& s) { s(parts); }
    // The attributes of a part of the equipment.
    std::vector<WashRow>& of(int32_t part) {
        for (WashedPart& known : parts)
            if (known.part == part) return known.datarr;
        throw Refused{Texts::conditionsNotMet};
    }

    std::vector<WashedPart> parts;
};

const OnCommand list(listWashedParts, [](Role& role) { return role.get<Washing>().parts; });

// The attributes that washing can bring for a part of the equipment, as indexes of the lists in its row of the table.
// Those of locked rows are left out, so that the part doesn't get them twice.
std::vector<int32_t> possibleAttributes(const Value& kinds, const std::vector<WashRow>& rows) {
    std::vector<int32_t> indexes;
    for (size_t i = 0; i < kinds.size(); ++i) indexes.push_back(static_cast<int32_t>(i));
    for (const WashRow& row : rows) {
        bool isLocked = row.jia;
        if (isLocked) std::erase_if(indexes, [&](int32_t index) { return kinds[index].i() == row.zsuo; });
    }
    return indexes;
}
// Draws a new attribute for each row that isn't locked, and stores its kind in `ysuo` and its value in `yzhi`. Each
// attribute is drawn only once. A locked row keeps its present attribute, which is in `zsuo` and `zzhi`.
void roll(const Value& part, std::vector<WashRow>& rows) {
    const Value &kinds = part["index"], &ranges = part["value"];
    std::vector<int32_t> attributes = possibleAttributes(kinds, rows);
    std::ranges::shuffle(attributes, lots());
    for (WashRow& row : rows) {
        row.ysuo = row.zsuo;
        row.yzhi = row.zzhi;
        bool isLocked = row.jia;
        if (isLocked || attributes.empty()) continue;
        int32_t drawn = attributes.back();
        attributes.pop_back();
        int32_t lowest = ranges[drawn][0].i(), highest = ranges[drawn][1].i();
        row.ysuo = kinds[drawn].i();
        row.yzhi = std::uniform_int_distribution(lowest, highest)(lots());
    }
}

// Washes a part of the equipment: draws new attributes for all rows that the player hasn't locked. The price grows with
// the number of locked rows.
const OnCommand wash(Events::send_xilian, [](Role& role, const WashWanted& wanted) {
    auto& rows = role.get<Washing>().of(wanted.part);
    const Value& part = table("xilian")[wanted.part];
    auto isLocked = [&](size_t i) { return i < wanted.locks.size() && wanted.locks[i] && rows[i].zzhi > 0; };
    size_t lockedRows = 0;
    for (size_t i = 0; i < rows.size(); ++i)
        if (isLocked(i)) ++lockedRows;
    if (lockedRows >= rows.size()) throw Refused{Texts::conditionsNotMet};
    int32_t money = part.i("money"), items = part.i("item_num");
    if (lockedRows) {
        auto priceStep = static_cast<int64_t>(lockedRows) - 1;
        money = part["lock_money"][priceStep].i();
        items = part["lock_num"][priceStep].i();
    }
    role.get<Bag>().spend({{part.i("item_id"), items}, {part.i("money_type"), money}});
    for (size_t i = 0; i < rows.size(); ++i) rows[i].jia = isLocked(i);
    roll(part, rows);
});

// The player accepts the attributes that the last washing has drawn. They replace the present ones.
const OnCommand replace(Events::send_xiliantihuan, [](Role& role, const WashTaken& taken) {
    auto& rows = role.get<Washing>().of(taken.part);
    bool wasWashed = rows[0].yzhi;
    if (!wasWashed) throw Refused{Texts::conditionsNotMet};
    for (WashRow& row : rows) row = {row.ysuo, row.yzhi, 0, 0, row.jia};
    for (auto run : OnWear::all()) run(role);
});

// Moves the washed attributes of an item to a part of the player's equipment. Rings and bracelets are worn in pairs, so
// their attributes can go to either of the two parts.
const OnCommand inherit(inheritWashing, [](Role& role, OwnSlot piece, int32_t part) {
    constexpr int32_t firstRing = 4, firstBracelet = 6;
    mustRun(role, ActivityVO::Inheritance);
    ItemRecord item = role.get<Bag>().at(piece.told);
    int32_t partOfItem = table("item")[item.cid].i("part");
    bool isPair = partOfItem == firstRing || partOfItem == firstBracelet;
    bool isPart = part == partOfItem || (isPair && part == partOfItem + 1);
    if (item.chongzhu.empty() || !isPart) throw Refused{Texts::conditionsNotMet};
    auto& rows = role.get<Washing>().of(part);
    std::ranges::fill(rows, WashRow{});
    for (size_t i = 0; i < std::min(rows.size(), item.chongzhu.size()); ++i) {
        rows[i].zsuo = item.chongzhu[i].part;
        rows[i].zzhi = item.chongzhu[i].value;
    }
    item.chongzhu.clear();
    role.get<Bag>().keep(item);
    for (auto run : OnWear::all()) run(role);
});

// The sum of all washed attributes. Those of a part of the equipment count only while the player wears something there.
// A single item can have washed attributes, too. They don't count until the player has moved them to a part, see
// inherit.
const OnProperty property([](Role& role) {
    std::vector<double> sum(Strength::count);
    auto add = [&](int32_t attribute, int32_t value) {
        if (attribute >= 0 && attribute < std::ssize(sum)) sum[static_cast<size_t>(attribute)] += value;
    };
    for (const WashedPart& part : role.get<Washing>().parts)
        if (role.get<Bag>().worn(part.part))
            for (const WashRow& row : part.datarr) add(row.zsuo, row.zzhi);
    return Value(std::vector<Value>(sum.begin(), sum.end()));
});

// Gives a new item random washed attributes. `washing` is the row of the table for its part of the equipment.
void addWashedAttributes(ItemRecord& item, const Value& washing) {
    std::vector<WashRow> rows(rowsOfPart);
    roll(washing, rows);
    for (const WashRow& row : rows)
        if (row.yzhi) item.chongzhu.push_back({row.ysuo, row.yzhi});
}
// During the activity in which the player can move the improvements of an item to a part of his equipment, bosses drop
// items with improvements. These are washed attributes, or an awakening level (`qlvl`) for divine equipment, which
// can't be washed.
const OnDeed leaves([](Role& role, Deed deed, int32_t what, int32_t) {
    const Value& possibleItems = runningOperationOf(role, ActivityVO::Inheritance)["found"];
    bool isBoss = deed == Deed::Killed && table("robot")[what].i("boss");
    if (!isBoss || !possibleItems.size()) return;
    ItemRecord item = dropped(possibleItems[pick(possibleItems.size())].i());
    const Value& row = table("item")[item.cid];
    const Value& washing = table("xilian")[row.i("part")];
    bool canBeWashed = !washing.isNull();
    if (canBeWashed) addWashedAttributes(item, washing);
    else item.qlvl = 1 + pick(static_cast<size_t>(row.i("qilinglvl_max")));
    Player& player = role.get<Player>();
    if (player.scene) dropItems(*player.scene, player.cell(), {item}, role.record.id);
});

const OnLook look([](Role& other, LookedAt& seen) {
    for (const WashedPart& part : other.get<Washing>().parts) {
        LookedAt::PartValues washed{part.part, {}};
        for (const WashRow& row : part.datarr) washed.values.push_back({row.zsuo, row.zzhi});
        seen.washed.push_back(washed);
    }
});

}  // namespace washing
