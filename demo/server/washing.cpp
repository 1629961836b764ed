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

namespace washing {

using namespace demo;

constexpr int32_t notPossible = -2222;  // the text of a refusal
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
        throw Refused{notPossible};
    }

    std::vector<WashedPart> parts;
};

const OnCommand list(listWashedParts, [](Role& role) { return role.get<Washing>().parts; });

// Draws a new attribute for each row that isn't locked. No attribute is drawn twice, nor one that a locked row has.
void roll(const Value& part, std::vector<WashRow>& rows) {
    const Value &kinds = part["index"], &ranges = part["value"];
    std::vector<int32_t> places;  // in the table's lists, of the attributes that can be drawn
    for (size_t i = 0; i < kinds.size(); ++i) places.push_back(static_cast<int32_t>(i));
    for (const WashRow& row : rows)
        if (row.jia) std::erase_if(places, [&](int32_t place) { return kinds[place].i() == row.zsuo; });
    std::ranges::shuffle(places, lots());
    for (WashRow& row : rows) {
        row.ysuo = row.zsuo;
        row.yzhi = row.zzhi;
        if (row.jia || places.empty()) continue;
        int32_t place = places.back();
        places.pop_back();
        int32_t lowest = ranges[place][0].i(), highest = ranges[place][1].i();
        row.ysuo = kinds[place].i();
        row.yzhi = std::uniform_int_distribution(lowest, highest)(lots());
    }
}

// Washes a part of the equipment. The price grows with the number of locked rows.
const OnCommand wash(Events::send_xilian, [](Role& role, const WashWanted& wanted) {
    auto& rows = role.get<Washing>().of(wanted.part);
    const Value& part = table("xilian")[wanted.part];
    auto isLocked = [&](size_t i) { return i < wanted.locks.size() && wanted.locks[i] && rows[i].zzhi > 0; };
    size_t lockedRows = 0;
    for (size_t i = 0; i < rows.size(); ++i)
        if (isLocked(i)) ++lockedRows;
    if (lockedRows >= rows.size()) throw Refused{notPossible};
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

// Takes the attributes that the last washing has drawn, in place of the old ones.
const OnCommand replace(Events::send_xiliantihuan, [](Role& role, const WashTaken& taken) {
    auto& rows = role.get<Washing>().of(taken.part);
    if (!rows[0].yzhi) throw Refused{notPossible};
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
    if (item.chongzhu.empty() || !isPart) throw Refused{notPossible};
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

// The washed attributes of a part count only while the player wears something there. Attributes that an item itself has
// don't count: they are only there to be moved to a part.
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

// During the activity in which washed attributes can be moved, bosses drop items that have such attributes.
const OnDeed leaves([](Role& role, Deed deed, int32_t what, int32_t) {
    const Value& possibleItems = runningOperationOf(role, ActivityVO::Inheritance)["found"];
    bool isBoss = deed == Deed::Killed && table("robot")[what].i("boss");
    if (!isBoss || !possibleItems.size()) return;
    ItemRecord item = dropped(possibleItems[pick(possibleItems.size())].i());
    const Value& row = table("item")[item.cid];
    const Value& part = table("xilian")[row.i("part")];
    std::vector<WashRow> rows(rowsOfPart);
    if (part.isNull()) item.qlvl = 1 + pick(static_cast<size_t>(row.i("qilinglvl_max")));
    else roll(part, rows);
    for (const WashRow& washed : rows)
        if (washed.yzhi) item.chongzhu.push_back({washed.ysuo, washed.yzhi});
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
