// Secret books: what characters have done for them.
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

constexpr int32_t notYet = -1352;

struct Books {
    static constexpr const char* saved = "books";
    std::map<int32_t, std::map<int32_t, int64_t>> done;  // by skill and condition; -1 when it is fulfilled
};

Value termsFor(const Role& role, const Value& row) {
    return bookTerms(row, role.record.faction == role.record.funArr[0]);
}
bool isOwn(const Role& role, int32_t skill) { return table("skill")[skill].i("type") == role.record.faction; }

// What he has fulfilled for his first class stays fulfilled, whichever class he chooses, and whenever more was asked.
void keepFulfilled(Role& role) {
    for (auto& [skill, done] : role.get<Books>().done)
        for (const Value& row : table("skill_up")[skill].items())
            if (int32_t other = row.i("child_ex"); other && valueIn(done, row.i("child")) == -1) done[other] = -1;
}

const OnCommand progress(Events::send_mijineng_infos, [](Role& role) {
    keepFulfilled(role);
    std::vector<BreakGroup> groups;
    for (const auto& [skill, done] : role.get<Books>().done) {
        groups.push_back({skill, {}});
        for (auto [condition, count] : done) groups.back().done.push_back({condition, count});
    }
    return groups;
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t count) {
    if (deed != Deed::Killed) return;
    for (const Value::Field& skill : table("skill_up").fields()) {
        if (!isOwn(role, skill.key.i())) continue;
        for (const Value& terms : skill.value.items()) {
            const Value row = termsFor(role, terms);
            if (row.i("value") != monster) continue;
            int64_t& done = role.get<Books>().done[skill.key.i()][row.i("child")];
            if (done < 0) continue;
            done = done + count >= row.i("amount") ? -1 : done + count;
            role.send(skillConditionMet, skill.key.i(), row.i("child"), static_cast<int32_t>(done));
        }
    }
});

const OnCommand breakThrough(Events::send_jinengtupo, [](Role& role, int32_t skill) {
    if (!isOwn(role, skill)) throw Refused{notYet};
    const Value& row = table("skill")[skill];
    int32_t book = skill + SkillConst::secret;
    auto& skills = role.get<Skills>();
    auto& done = role.get<Books>().done[skill];
    bool isFulfilled = skills.level(skill) && !skills.level(book) &&
                       role.record.lvl >= table("skill")[book].i("realm_level") &&
                       !any(table("skill_up")[skill].items(),
                            [&](const Value& one) { return done[termsFor(role, one).i("child")] != -1; });
    if (!isFulfilled) throw Refused{notYet};
    role.get<Bag>().spend(row.i("item_id"), row.i("item_num"));
    skills.learn(book);
});

}  // namespace books
