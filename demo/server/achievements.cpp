// Achievements (成就) count what a character has done, and reward it. A group counts one kind of deed, such as killing
// a certain monster, and each of its entries asks for a larger number. Finished entries bring points for the player's
// medal.
#include "Bag.h"
#include "base/lists.h"
#include "base/number.h"
#include "Deeds.h"
#include "features/goals/achievements/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "screens/texts.h"

namespace demo {

namespace achievements {

enum State : int32_t { Open, Claimable, Claimed };
constexpr int32_t pointsEach = 10;
constexpr int64_t finished = -1;  // is sent in place of the progress when the reward can be claimed

struct Record {
    static constexpr const char* saved = "achievements";
    std::map<int32_t, int64_t> counts;  // how often the player has done the deed of a group, by category and group
    std::map<int32_t, int32_t> taken;   // 1 for claimed rewards, by category, group and entry
};

// The key of a group or an entry in the maps of Record. Without a group it stands for the whole category.
int32_t keyOf(int32_t category, int32_t subtype, int32_t entry = 0) { return (category * 100 + subtype) * 100 + entry; }
int32_t number(const std::string& name) { return toInt(toNumber(name)); }

// Returns the state of all entries of a category, whose row of the table is `groups`. When all entries are done, there
// is also a reward for the whole category.
AchievementCategory stateOf(Record& record, int32_t id, const Value& groups) {
    AchievementCategory category{id, Open, {}};
    bool isWholeCategoryDone = true;
    for (const auto& [name, row] : groups.fields()) {
        AchievementGroup group{number(name.s()), {}};
        int64_t count = record.counts[keyOf(id, group.subtype)];
        for (const Value& entry : row["detail"].items()) {
            int32_t entryId = entry.i("child_id");
            bool isDone = count >= entry.i("amount");
            State state = isDone ? Claimable : Open;
            if (record.taken[keyOf(id, group.subtype, entryId)]) state = Claimed;
            group.entries.push_back({entryId, count, state});
            isWholeCategoryDone &= isDone;
        }
        category.groups.push_back(group);
    }
    if (isWholeCategoryDone) category.award = Claimable;
    if (record.taken[keyOf(id, 0)]) category.award = Claimed;
    return category;
}

Achievements stateOf(Role& role) {
    Achievements achievements{0, {}};
    for (const auto& [id, groups] : table("chengjiu").fields())
        achievements.categories.push_back(stateOf(role.get<Record>(), number(id.s()), groups));
    for (const AchievementCategory& category : achievements.categories)
        for (const AchievementGroup& group : category.groups)
            for (const AchievementState& entry : group.entries)
                if (entry.state != Open) achievements.points += pointsEach;
    return achievements;
}

// The client expects entries with a claimable reward as open ones whose progress is -1.
const OnCommand list(listAchievements, [](Role& role) {
    Achievements achievements = stateOf(role);
    for (AchievementCategory& category : achievements.categories)
        for (AchievementGroup& group : category.groups)
            for (AchievementState& entry : group.entries)
                if (entry.state == Claimable) {
                    entry.state = Open;
                    entry.progress = finished;
                }
    return achievements;
});

// Returns the row of the table with a reward that the player can claim now, or null. A `subtype` of 0 stands for the
// reward of the whole category.
const Value* claimableRow(Role& role, int32_t categoryId, int32_t subtype, int32_t entryId) {
    const Value& groups = table("chengjiu")[categoryId];
    if (groups.isNull()) return nullptr;
    AchievementCategory category = stateOf(role.get<Record>(), categoryId, groups);
    // The reward of the whole category is in the row of its first group.
    if (!subtype) return category.award == Claimable ? &groups.fields().front().value : nullptr;
    const auto* group = findIn(category.groups, subtype, &AchievementGroup::subtype);
    const auto* entry = group ? findIn(group->entries, entryId, &AchievementState::id) : nullptr;
    if (!entry || entry->state != Claimable) return nullptr;
    for (const Value& row : groups[subtype]["detail"].items())
        if (row.i("child_id") == entryId) return &row;
    return nullptr;
}

const OnCommand claim(claimAchievement, [](Role& role, int32_t category, int32_t subtype, int32_t entryId) {
    if (!subtype) entryId = 0;
    const Value* row = claimableRow(role, category, subtype, entryId);
    if (!row) throw Refused{Texts::conditionsNotMet};
    int32_t& taken = role.get<Record>().taken[keyOf(category, subtype, entryId)];
    role.get<Bag>().claim(taken, 1, (*row)["award_item"], (*row)["award_num"]);
});

// Sends the new count of a group to the client, for each of its entries that wasn't finished before. Returns true if
// one is finished now.
bool tellProgress(Role& role, int32_t category, int32_t subtype, const Value& group, int64_t before, int64_t count) {
    bool isAnyFinished = false;
    for (const Value& entry : group["detail"].items()) {
        int32_t amount = entry.i("amount");
        if (before >= amount) continue;
        bool isFinished = count >= amount;
        isAnyFinished |= isFinished;
        role.send(newAchievementProgress,
                  AchievementProgress{category, subtype, entry.i("child_id"), isFinished ? finished : count});
    }
    return isAnyFinished;
}

// Adds a deed of the player to the count of a group, if the group counts this kind of deed. When that finishes an entry
// of the group, the client is told the new points, and whether the whole category is finished now.
void countDeed(Role& role, int32_t category, int32_t subtype, const Value& group, Deed deed, int32_t what,
               int32_t times) {
    int64_t& count = role.get<Record>().counts[keyOf(category, subtype)];
    int64_t before = count;
    bool isCounted = counts(group, deed, what, times, count);  // also adds the deed to `count`
    if (!isCounted) return;
    bool isEntryFinished = tellProgress(role, category, subtype, group, before, count);
    if (!isEntryFinished) return;
    role.send(achievementPointsChanged, stateOf(role).points);
    AchievementCategory state = stateOf(role.get<Record>(), category, table("chengjiu")[category]);
    if (state.award == Claimable) role.send(newAchievementProgress, AchievementProgress{category, 0, 0, finished});
}
const OnDeed counter([](Role& role, Deed deed, int32_t what, int32_t times) {
    for (const auto& [category, groups] : table("chengjiu").fields())
        for (const auto& [subtype, group] : groups.fields())
            countDeed(role, number(category.s()), number(subtype.s()), group, deed, what, times);
});

// Gives the player the next medal and returns its item id. Everybody gets the first medal. The others need a number of
// achievement points, which aren't spent.
const OnCommand raise(raiseMedal, [](Role& role, int32_t) {
    constexpr int32_t medalPart = 19;
    Bag& bag = role.get<Bag>();
    const Value& medals = table("xunzhang");
    int32_t nextMedal = medals.fields().front().key.i();
    if (const ItemRecord* worn = bag.worn(medalPart)) {
        const Value& medal = medals[worn->cid];
        nextMedal = medal.i("next_id");
        if (!nextMedal || stateOf(role).points < medal.i("point")) throw Refused{Texts::conditionsNotMet};
    }
    bag.grow(nextMedal);
    return nextMedal;
});

}  // namespace achievements

}  // namespace demo
