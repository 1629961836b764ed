// Secret skills (秘技): by killing certain monsters and using a book, the player turns a skill into a stronger version.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "combat/messages.h"
#include "combat/skills/events.h"
#include "Deeds.h"
#include "gamedata/bookTerms.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "OnCommand.h"
#include "Skills.h"

namespace books {

using namespace demo;

constexpr int32_t conditionsNotMet = -1352;
constexpr int64_t fulfilled = -1;  // in place of the number of kills

// The player's progress in learning secret skills. Each skill has several conditions, and each condition asks for a
// number of kills of one monster. `done` stores the kills by the id of the skill and the number of the condition, or
// `fulfilled` if there were enough.
struct Books {
    static constexpr const char* saved = "books";
    std::map<int32_t, std::map<int32_t, int64_t>> done;
};

// Returns a condition for learning a secret skill: which monster the player has to kill, and how often. A player can
// learn further classes and change between them. While he plays another class than his first one, other monsters are
// asked for.
Value conditionFor(const Role& role, const Value& row) {
    bool isFirstClass = role.record.faction == role.record.funArr[0];
    return bookTerms(row, isFirstClass);
}
bool isOfOwnClass(const Role& role, int32_t skill) { return table("skill")[skill].i("type") == role.record.faction; }

// Copies fulfilled conditions for secret skills to the numbers that the same conditions have while the player plays
// another class than his first one. So he doesn't have to fulfil them again after he has changed his class.
void copyFulfilled(Role& role) {
    for (auto& [skill, kills] : role.get<Books>().done)
        for (const Value& row : table("skill_up")[skill].items()) {
            int32_t condition = row.i("child"), conditionOfOtherClasses = row.i("child_ex");
            if (conditionOfOtherClasses && valueIn(kills, condition) == fulfilled)
                kills[conditionOfOtherClasses] = fulfilled;
        }
}

const OnCommand progress(Events::send_mijineng_infos, [](Role& role) {
    copyFulfilled(role);
    std::vector<BreakGroup> groups;
    for (const auto& [skill, kills] : role.get<Books>().done) {
        BreakGroup group{skill, {}};
        for (auto [condition, count] : kills) group.done.push_back({condition, count});
        groups.push_back(group);
    }
    return groups;
});

// Adds killed monsters to a condition for learning a secret skill, and tells the client the new number.
void countKills(Role& role, int32_t skill, const Value& condition, int32_t count) {
    int32_t number = condition.i("child");
    int64_t& kills = role.get<Books>().done[skill][number];
    if (kills == fulfilled) return;
    kills += count;
    if (kills >= condition.i("amount")) kills = fulfilled;
    role.send(skillConditionMet, skill, number, static_cast<int32_t>(kills));
}
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t count) {
    if (deed != Deed::Killed) return;
    for (const auto& [skill, rows] : table("skill_up").fields()) {
        if (!isOfOwnClass(role, skill.i())) continue;
        for (const Value& row : rows.items()) {
            const Value condition = conditionFor(role, row);
            if (condition.i("value") == monster) countKills(role, skill.i(), condition, count);
        }
    }
});

// True if the player has fulfilled all conditions for the secret version of the skill. `kills` contains his numbers, by
// condition.
bool areConditionsFulfilled(const Role& role, int32_t skill, std::map<int32_t, int64_t>& kills) {
    for (const Value& row : table("skill_up")[skill].items())
        if (kills[conditionFor(role, row).i("child")] != fulfilled) return false;
    return true;
}

const OnCommand learnSecretSkill(Events::send_jinengtupo, [](Role& role, int32_t skill) {
    if (!isOfOwnClass(role, skill)) throw Refused{conditionsNotMet};
    int32_t secretSkill = skill + SkillConst::secret;
    auto& skills = role.get<Skills>();
    auto& kills = role.get<Books>().done[skill];
    bool isNext = skills.level(skill) && !skills.level(secretSkill);
    bool isLevelReached = role.record.lvl >= table("skill")[secretSkill].i("realm_level");
    if (!isNext || !isLevelReached || !areConditionsFulfilled(role, skill, kills)) throw Refused{conditionsNotMet};
    const Value& row = table("skill")[skill];
    role.get<Bag>().spend(row.i("item_id"), row.i("item_num"));
    skills.learn(secretSkill);
});

}  // namespace books
