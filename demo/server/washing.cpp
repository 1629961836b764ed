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

constexpr int32_t nothingNew = -2222;
constexpr size_t rowsOfPart = 3;

struct Washing {
    static constexpr const char* saved = "washing";
    explicit Washing(Role&) {
        for (const Value::Field& field : table("xilian").fields())
            parts.push_back({Value(field.name()).i(), std::vector<WashRow>(rowsOfPart)});
    }
    template <class S> void body(S& s) { s(parts); }
    std::vector<WashRow>& of(int32_t part) {
        for (WashedPart& known : parts)
            if (known.part == part) return known.datarr;
        throw Refused{nothingNew};
    }

    std::vector<WashedPart> parts;
};

const OnCommand all(listWashedParts, [](Role& role) { return role.get<Washing>().parts; });

// No attribute comes twice, also not beside the locked ones.
void roll(const Value& row, std::vector<WashRow>& rows) {
    std::vector<int32_t> left;
    for (size_t i = 0; i < row["index"].size(); ++i) left.push_back(static_cast<int32_t>(i));
    auto kind = [&](int32_t place) { return row["index"][place].i(); };
    for (const WashRow& one : rows)
        if (one.jia) std::erase_if(left, [&](int32_t place) { return kind(place) == one.zsuo; });
    std::ranges::shuffle(left, lots());
    for (WashRow& one : rows) {
        one.ysuo = one.zsuo;
        one.yzhi = one.zzhi;
        if (one.jia || left.empty()) continue;
        const Value& range = row["value"][left.back()];
        one.ysuo = kind(left.back());
        left.pop_back();
        one.yzhi = std::uniform_int_distribution(range[0].i(), range[1].i())(lots());
    }
}

const OnCommand wash(Events::send_xilian, [](Role& role, const WashWanted& wanted) {
    auto& rows = role.get<Washing>().of(wanted.part);
    const Value& row = table("xilian")[wanted.part];
    size_t locked = 0;
    auto isLocked = [&](size_t i) { return i < wanted.locks.size() && wanted.locks[i] && rows[i].zzhi > 0; };
    for (size_t i = 0; i < rows.size(); ++i) locked += isLocked(i);
    if (locked >= rows.size()) throw Refused{nothingNew};
    auto last = static_cast<int64_t>(locked) - 1;
    int32_t money = locked ? row["lock_money"][last].i() : row.i("money");
    int32_t count = locked ? row["lock_num"][last].i() : row.i("item_num");
    Bag& bag = role.get<Bag>();
    bag.spend({{row.i("item_id"), count}, {row.i("money_type"), money}});
    for (size_t i = 0; i < rows.size(); ++i) rows[i].jia = isLocked(i);
    roll(row, rows);
});

const OnCommand replace(Events::send_xiliantihuan, [](Role& role, const WashTaken& taken) {
    auto& rows = role.get<Washing>().of(taken.part);
    if (!rows[0].yzhi) throw Refused{nothingNew};
    for (WashRow& row : rows) row = {row.ysuo, row.yzhi, 0, 0, row.jia};
    for (auto run : OnWear::all()) run(role);
});

// What a piece of equipment carries goes over to its place, or to the other one of a pair.
const OnCommand inherit(inheritWashing, [](Role& role, OwnSlot piece, int32_t part) {
    constexpr int32_t ring = 4, bracelet = 6;
    mustRun(role, ActivityVO::Inheritance);
    ItemRecord item = role.get<Bag>().at(piece.told);
    int32_t own = table("item")[item.cid].i("part");
    bool isOther = part == own + 1 && (own == ring || own == bracelet);
    if (item.chongzhu.empty() || (part != own && !isOther)) throw Refused{nothingNew};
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

// A place helps only while something is worn there. What a piece has of its own is there to be handed on.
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

// While they can be handed on, some bosses leave pieces that somebody has worked on.
const OnDeed leaves([](Role& role, Deed deed, int32_t what, int32_t) {
    const Value& found = runningOperationOf(role, ActivityVO::Inheritance)["found"];
    if (deed != Deed::Killed || !table("robot")[what].i("boss") || !found.size()) return;
    Player& player = role.get<Player>();
    ItemRecord item = dropped(found[pick(found.size())].i());
    const Value &row = table("item")[item.cid], &wash = table("xilian")[row.i("part")];
    std::vector<WashRow> rows(rowsOfPart);
    if (wash.isNull()) item.qlvl = 1 + pick(static_cast<size_t>(row.i("qilinglvl_max")));
    else roll(wash, rows);
    for (const WashRow& one : rows)
        if (one.yzhi) item.chongzhu.push_back({one.ysuo, one.yzhi});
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
