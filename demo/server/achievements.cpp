#include "Bag.h"
#include "base/number.h"
#include "Deeds.h"
#include "features/goals/achievements/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

namespace demo {

namespace achievements {

enum State : int32_t { Open, Waiting, Taken };
constexpr int32_t pointsEach = 10;
constexpr int64_t done = -1;

// Achievements count what a character has done. A group counts one deed, and its entries are steps of it.
struct Record {
    static constexpr const char* saved = "achievements";
    std::map<int32_t, int64_t> counts;  // by category and group
    std::map<int32_t, int32_t> taken;   // by category, group and entry
};

int32_t keyOf(int32_t category, int32_t subtype, int32_t entry = 0) { return (category * 100 + subtype) * 100 + entry; }
int32_t number(const std::string& name) { return toInt(toNumber(name)); }

template <class F> void eachGroup(F f) {
    for (const auto& [category, groups] : table("chengjiu").fields())
        for (const auto& [subtype, row] : groups.fields()) f(number(category.s()), number(subtype.s()), row);
}

AchievementCategory stateOf(Record& record, int32_t id, const Value& groups) {
    AchievementCategory category{id, Open, {}};
    bool isWhole = true;
    for (const auto& [name, row] : groups.fields()) {
        AchievementGroup group{number(name.s()), {}};
        int64_t count = record.counts[keyOf(id, group.subtype)];
        for (const Value& entry : row["detail"].items()) {
            int32_t child = entry.i("child_id");
            bool isTaken = record.taken[keyOf(id, group.subtype, child)], isDone = count >= entry.i("amount");
            group.entries.push_back({child, count, isTaken ? Taken : isDone ? Waiting : Open});
            isWhole &= isDone;
        }
        category.groups.push_back(group);
    }
    category.award = record.taken[keyOf(id, 0)] ? Taken : isWhole ? Waiting : Open;
    return category;
}

Achievements stateOf(Role& role) {
    Achievements all{0, {}};
    for (const auto& [id, groups] : table("chengjiu").fields())
        all.categories.push_back(stateOf(role.get<Record>(), number(id.s()), groups));
    for (const AchievementCategory& category : all.categories)
        for (const AchievementGroup& group : category.groups)
            for (const AchievementState& entry : group.entries) all.points += entry.state == Open ? 0 : pointsEach;
    return all;
}

// What is done and not taken yet goes out as -1.
const OnCommand tell(listAchievements, [](Role& role) {
    Achievements all = stateOf(role);
    for (AchievementCategory& category : all.categories)
        for (AchievementGroup& group : category.groups)
            for (AchievementState& entry : group.entries)
                if (entry.state == Waiting) {
                    entry.state = Open;
                    entry.progress = done;
                }
    return all;
});

const OnCommand take(claimAchievement, [](Role& role, int32_t category, int32_t subtype, int32_t id) {
    const Value& groups = table("chengjiu")[category];
    if (groups.isNull()) throw Refused{-2222};
    if (!subtype) id = 0;  // the award for the whole category
    AchievementCategory now = stateOf(role.get<Record>(), category, groups);
    int32_t state = subtype ? Open : now.award;
    const Value* row = subtype ? nullptr : &groups.fields().front().value;
    for (const AchievementGroup& group : now.groups)
        for (const AchievementState& entry : group.entries)
            if (group.subtype == subtype && entry.id == id) state = entry.state;
    for (const Value& entry : groups[subtype]["detail"].items())
        if (entry.i("child_id") == id) row = &entry;
    if (!row || state != Waiting) throw Refused{-2222};
    int32_t& taken = role.get<Record>().taken[keyOf(category, subtype, id)];
    role.get<Bag>().claim(taken, 1, (*row)["award_item"], (*row)["award_num"]);
});

const OnDeed count([](Role& role, Deed deed, int32_t what, int32_t times) {
    eachGroup([&](int32_t category, int32_t subtype, const Value& row) {
        int64_t& counted = role.get<Record>().counts[keyOf(category, subtype)];
        int64_t before = counted;
        if (!counts(row, deed, what, times, counted)) return;
        bool isFurther = false;
        for (const Value& entry : row["detail"].items()) {
            int32_t amount = entry.i("amount");
            if (before >= amount) continue;
            role.send(newAchievementProgress,
                      AchievementProgress{category, subtype, entry.i("child_id"), counted < amount ? counted : done});
            isFurther |= counted >= amount;
        }
        if (!isFurther) return;
        role.send(newMedal, stateOf(role).points);
        if (stateOf(role.get<Record>(), category, table("chengjiu")[category]).award == Waiting)
            role.send(newAchievementProgress, AchievementProgress{category, 0, 0, done});
    });
});

// The first one is given to everybody; the points aren't spent.
const OnCommand riseMedal(raiseMedal, [](Role& role, int32_t) {
    constexpr int32_t medalPart = 19, tooFew = -2222;
    Bag& bag = role.get<Bag>();
    const ItemRecord* worn = bag.worn(medalPart);
    const Value& row = table("xunzhang")[worn ? worn->cid : 0];
    if (worn && (!row.i("next_id") || stateOf(role).points < row.i("point"))) throw Refused{tooFew};
    int32_t cid = worn ? row.i("next_id") : table("xunzhang").fields().front().key.i();
    bag.grow(cid);
    return cid;
});

}  // namespace achievements

}  // namespace demo
