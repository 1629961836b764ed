// The equipment of the primordial spirit (元神). A piece gains experience, and so levels, when it is fed with other
// pieces. Its highest level depends on its stars.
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

constexpr int32_t itemIsMissing = -1403, noExperienceLeftToday = 21469, starsTooLow = 21468;  // the texts of refusals
constexpr size_t mostFood = 20;  // pieces that can be fed at once

struct SpiritFood {
    static constexpr const char* saved = "spirits";
    explicit SpiritFood(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, fed); }

    // The experience that the player's pieces have gained today.
    int32_t& today() {
        if (role.server.updateDay(day)) fed = 0;
        return fed;
    }
    Role& role;
    int32_t day = 0, fed = 0;
};

void recountAttributes(Role& role) {
    for (auto run : OnWear::all()) run(role);
}
int32_t partOf(const ItemRecord& piece) { return table("item")[piece.cid].i("part"); }
// The record of an item has no fields of their own for these values, so other fields store them.
int32_t& levelOf(ItemRecord& piece) { return piece.lucky; }
int32_t& starsOf(ItemRecord& piece) { return piece.reglvl; }
int32_t& experienceOf(ItemRecord& piece) { return piece.exp_qiu; }
int32_t highestLevelOf(ItemRecord& piece) { return Spirits::starRow(starsOf(piece)).i("max_level"); }
ItemRecord wornAt(Role& role, int32_t part) {
    if (!Spirits::isPart(part)) throw Refused{itemIsMissing};
    return role.get<Bag>().at(SequenceUtil::YuanXQ + part);
}

// Adds experience to a piece and raises its level, as far as its stars allow. The experience beyond that is kept.
void gainExperience(ItemRecord& piece, int32_t experience) {
    int32_t highestLevel = highestLevelOf(piece);
    int32_t &level = levelOf(piece), &stored = experienceOf(piece);
    stored += experience;
    while (level < highestLevel) {
        int32_t needed = Spirits::levelRow(partOf(piece), level).i("experice");
        bool hasNextLevel = !Spirits::levelRow(partOf(piece), level + 1).isNull();
        if (stored < needed || !hasNextLevel) return;
        stored -= needed;
        ++level;
    }
}

const OnCommand fedToday(Events::s_expnum_yuanshen, [](Role& role) { return int32_t{role.get<SpiritFood>().today()}; });

// Tries to add a star to a worn piece. The price is also paid if it fails. Answers 1 for success, 0 for failure.
const OnCommand addStar(raiseSpiritStar, [](Role& role, int32_t part, int32_t) {
    ItemRecord piece = wornAt(role, part);
    int32_t& stars = starsOf(piece);
    const Value& row = Spirits::starRow(stars);
    if (Spirits::starRow(stars + 1).isNull()) throw Refused{Texts::highestLevel};
    role.get<Bag>().spend(row.i("item_id"), row.i("item_num"));
    bool succeeds = chance() * 100 < static_cast<float>(row.d("rate"));
    if (succeeds) {
        ++stars;
        gainExperience(piece, 0);  // the new star may allow a higher level, for which the experience is already there
        role.get<Bag>().change(piece);
        recountAttributes(role);
    }
    return int32_t{succeeds};
});

// The experience that another piece gains when it is fed with these pieces. `food` contains their slots.
int32_t experienceFrom(Role& role, const std::vector<int32_t>& food) {
    int32_t experience = 0;
    for (int32_t seq : food) {
        ItemRecord piece = role.get<Bag>().at(seq);
        bool isNamedTwice = std::ranges::count(food, seq) > 1;
        if (isNamedTwice || SequenceUtil::GetType(piece.seq) != SequenceUtil::YuanBag) throw Refused{itemIsMissing};
        experience += Spirits::levelRow(partOf(piece), levelOf(piece)).i("get_experice");
    }
    return experience;
}
// Feeds a worn piece with other pieces, which are used up. All pieces of a player together can only gain a limited
// amount of experience each day.
const OnCommand feed(Events::send_yuanshen_shengji, [](Role& role, int32_t part, const std::vector<OwnSlot>& pieces) {
    std::vector<int32_t> food;
    for (const OwnSlot& slot : pieces) food.push_back(slot.told);
    Bag& bag = role.get<Bag>();
    ItemRecord piece = wornAt(role, part);
    int32_t& gainedToday = role.get<SpiritFood>().today();
    int32_t leftToday = table("equip_illustrations")[1].i("max_exp") - gainedToday;
    if (leftToday <= 0) throw Refused{noExperienceLeftToday};
    if (levelOf(piece) >= highestLevelOf(piece)) throw Refused{starsTooLow};
    if (food.empty() || food.size() > mostFood) throw Refused{itemIsMissing};
    int32_t experience = std::min(experienceFrom(role, food), leftToday);
    for (int32_t seq : food) bag.take(seq, 1, Went::Silent);
    gainedToday += experience;
    gainExperience(piece, experience);
    bag.change(piece);
    recountAttributes(role);
});

// The piece that the client names: a worn one by its part, others by their slot.
ItemRecord pieceAt(Role& role, int32_t partOrSlot) {
    int32_t seq = Spirits::isPart(partOrSlot) ? SequenceUtil::YuanXQ + partOrSlot : partOrSlot;
    int32_t container = SequenceUtil::GetType(seq);
    if (container != SequenceUtil::YuanXQ && container != SequenceUtil::YuanBag) throw Refused{itemIsMissing};
    return role.get<Bag>().at(seq);
}
// Moves the level, the stars and the experience of a piece to another piece for the same part, which must be new.
const OnCommand handOn(Events::send_yuanshen_chuang, [](Role& role, int32_t to, int32_t from) {
    ItemRecord target = pieceAt(role, to), source = pieceAt(role, from);
    int32_t key = starsOf(source) * 1000 + levelOf(source);
    const Value& price = table("equip_illustrations_inherit")[key];
    bool isSamePart = target.seq != source.seq && partOf(target) == partOf(source);
    bool isNew = levelOf(target) <= 1 && starsOf(target) <= 1;
    if (price.isNull() || !isSamePart || !isNew) throw Refused{itemIsMissing};
    Bag& bag = role.get<Bag>();
    int32_t currency = price["money_type"][0].i(), amount = price["money_count"][0].i();
    bag.spend(currency, amount);
    levelOf(target) = std::exchange(levelOf(source), 1);
    starsOf(target) = std::exchange(starsOf(source), 1);
    experienceOf(target) = std::exchange(experienceOf(source), 0);
    bag.change(source);
    bag.change(target);
    recountAttributes(role);
});

// Draws two random pieces and returns the one of the lower quality, so that good pieces are rare.
int32_t drawPiece(const std::vector<int32_t>& pieces) {
    auto draw = [&] {
        return pieces[static_cast<size_t>(chance() * static_cast<float>(pieces.size())) % pieces.size()];
    };
    int32_t first = draw(), second = draw();
    return table("item")[first].i("color") < table("item")[second].i("color") ? first : second;
}
// A chest with one random piece.
const OnUse chest("yuanshen", OnUse::always, [](Role& role, const Value&, int32_t count) {
    Bag& bag = role.get<Bag>();
    if (!bag.hasRoom(count, SequenceUtil::YuanBag)) throw Refused{Texts::bagFull};
    std::vector<int32_t> pieces;
    for (const Value::Field& item : table("item").fields())
        if (Spirits::isPart(item.value.i("part"))) pieces.push_back(Value(item.name()).i());
    for (int32_t i = 0; i < count; ++i) bag.give(drawPiece(pieces), 1, Came::Reward);
});

const OnProperty property([](Role& role) {
    Spirits::Worn worn;
    for (ItemRecord& piece : role.get<Bag>().list(SequenceUtil::YuanXQ).items)
        worn.push_back({piece.cid, partOf(piece), levelOf(piece), starsOf(piece)});
    return Spirits::property(worn, role.record.faction);
});

}  // namespace spirits
