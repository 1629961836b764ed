#include "gamedata/Spirits.h"
#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/messages.h"
#include "screens/texts.h"

#include "Bag.h"
#include "base/random.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Server.h"

namespace spirits {

using namespace demo;

constexpr int32_t noItem = -1403, fedUp = 21469, atCap = 21468;
constexpr size_t mostFood = 20;

struct SpiritFood {
    static constexpr const char* saved = "spirits";
    explicit SpiritFood(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, fed); }

    int32_t& today() {
        if (role.server.updateDay(day)) fed = 0;
        return fed;
    }
    Role& role;
    int32_t day = 0, fed = 0;
};

void changed(Role& role) {
    for (auto run : OnWear::all()) run(role);
}
int32_t partOf(const ItemRecord& piece) { return table("item")[piece.cid].i("part"); }
ItemRecord wornAt(Role& role, int32_t part) {
    if (!Spirits::isPart(part)) throw Refused{noItem};
    return role.get<Bag>().at(SequenceUtil::YuanXQ + part);
}

// Its level rises as far as its stars allow. The experience waits beyond that.
void grow(ItemRecord& piece, int32_t experience) {
    int32_t cap = Spirits::starRow(piece.reglvl).i("max_level");
    piece.exp_qiu += experience;
    for (; piece.lucky < cap; ++piece.lucky) {
        int32_t needed = Spirits::levelRow(partOf(piece), piece.lucky).i("experice");
        if (piece.exp_qiu < needed || Spirits::levelRow(partOf(piece), piece.lucky + 1).isNull()) return;
        piece.exp_qiu -= needed;
    }
}

const OnCommand fedToday(Events::s_expnum_yuanshen, [](Role& role) { return int32_t{role.get<SpiritFood>().today()}; });

const OnCommand addStar(raiseSpiritStar, [](Role& role, int32_t part, int32_t) {
    ItemRecord piece = wornAt(role, part);
    const Value& star = Spirits::starRow(piece.reglvl);
    if (Spirits::starRow(piece.reglvl + 1).isNull()) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(star.i("item_id"), star.i("item_num"));
    bool succeeds = chance() * 100 < static_cast<float>(star.d("rate"));
    if (succeeds) {
        ++piece.reglvl;
        grow(piece, 0);
        role.get<Bag>().change(piece);
        changed(role);
    }
    return int32_t{succeeds};
});

const OnCommand feed(Events::send_yuanshen_shengji, [](Role& role, int32_t part, const std::vector<OwnSlot>& pieces) {
    std::vector<int32_t> food;
    for (const OwnSlot& eaten : pieces) food.push_back(eaten.told);
    Bag& bag = role.get<Bag>();
    ItemRecord piece = wornAt(role, part);
    int32_t gained = 0, &today = role.get<SpiritFood>().today();
    int32_t left = table("equip_illustrations")[1].i("max_exp") - today;
    if (left <= 0) throw Refused{fedUp};
    if (piece.lucky >= Spirits::starRow(piece.reglvl).i("max_level")) throw Refused{atCap};
    if (food.empty() || food.size() > mostFood) throw Refused{noItem};
    for (size_t i = 0; i < food.size(); ++i) {
        const ItemRecord& eaten = bag.at(food[i]);
        bool isTwice = std::count(food.begin(), food.end(), food[i]) > 1;
        if (isTwice || SequenceUtil::GetType(eaten.seq) != SequenceUtil::YuanBag) throw Refused{noItem};
        gained += Spirits::levelRow(partOf(eaten), eaten.lucky).i("get_experice");
    }
    for (int32_t seq : food) bag.take(seq, 1, Went::Silent);
    gained = std::min(gained, left);
    today += gained;
    grow(piece, gained);
    bag.change(piece);
    changed(role);
});

// Worn ones are named by their part.
ItemRecord chosen(Role& role, int32_t which) {
    int32_t seq = Spirits::isPart(which) ? SequenceUtil::YuanXQ + which : which, container = SequenceUtil::GetType(seq);
    if (container != SequenceUtil::YuanXQ && container != SequenceUtil::YuanBag) throw Refused{noItem};
    return role.get<Bag>().at(seq);
}
const OnCommand handOn(Events::send_yuanshen_chuang, [](Role& role, int32_t to, int32_t from) {
    ItemRecord target = chosen(role, to), source = chosen(role, from);
    const Value& price = table("equip_illustrations_inherit")[source.reglvl * 1000 + source.lucky];
    if (price.isNull() || target.seq == source.seq || partOf(target) != partOf(source) || target.lucky > 1 ||
        target.reglvl > 1)
        throw Refused{noItem};
    Bag& bag = role.get<Bag>();
    bag.spend(price["money_type"][0].i(), price["money_count"][0].i());
    target.lucky = std::exchange(source.lucky, 1);
    target.reglvl = std::exchange(source.reglvl, 1);
    target.exp_qiu = std::exchange(source.exp_qiu, 0);
    bag.change(source);
    bag.change(target);
    changed(role);
});

// The humbler one of two: the best are rare.
int32_t drawn(const std::vector<int32_t>& all) {
    auto any = [&] { return all[static_cast<size_t>(chance() * static_cast<float>(all.size())) % all.size()]; };
    int32_t first = any(), second = any();
    return table("item")[first].i("color") < table("item")[second].i("color") ? first : second;
}
const OnUse chest("yuanshen", OnUse::always, [](Role& role, const Value&, int32_t count) {
    Bag& bag = role.get<Bag>();
    if (!bag.hasRoom(count, SequenceUtil::YuanBag)) throw Refused{Texts::bagFull};
    std::vector<int32_t> all;
    for (const Value::Field& item : table("item").fields())
        if (Spirits::isPart(item.value.i("part"))) all.push_back(Value(item.name()).i());
    for (int32_t i = 0; i < count; ++i) bag.give(drawn(all), 1, Came::Reward);
});

const OnProperty property([](Role& role) {
    Spirits::Worn worn;
    for (const ItemRecord& piece : role.get<Bag>().list(SequenceUtil::YuanXQ).items)
        worn.push_back({piece.cid, partOf(piece), piece.lucky, piece.reglvl});
    return Spirits::property(worn, role.record.faction);
});

}  // namespace spirits
