#include "Skills.h"
#include "Bag.h"
#include "combat/events.h"
#include "combat/messages.h"
#include "combat/SkillUtil.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/SkillConst.h"
#include "OnCommand.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace demo {

namespace skills {

constexpr int32_t unknown = -1351, noMana = -1310, notReady = -1354, notPractised = -1352, fullyPractised = -1355;
constexpr int32_t manaChanged = 2, practised = 15;  // what the push valuesChanged is about
constexpr int64_t early = 100;                      // milliseconds that a client may be ahead

const Value& levelsOf(int32_t id) { return table("skill_prop")[id]; }

const OnCommand list(Events::skill_info_sendjichu, [](Role& role) { return role.get<Skills>().list(); });

const OnCommand raise(Events::upgrade_skilllevel, [](Role& role, int32_t id) { role.get<Skills>().raise(id); });

const OnCommand hotkeys(listHotkeys, [](Role& role) {
    std::vector<Hotkey> keys;
    for (auto [index, id] : role.get<Skills>().hotkeys) keys.push_back({index, id});
    return keys;
});

const OnCommand setHotkey(saveHotkey, [](Role& role, const Hotkey& key) {
    constexpr int32_t last = 14;  // of skills, and of what he drinks
    if (key.index < 1 || key.index > last) throw Refused{unknown};
    auto& keys = role.get<Skills>().hotkeys;
    if (key.id) keys[key.index] = key.id;
    else keys.erase(key.index);
});

// Nobody reads about what he can't do, or can't do any better.
int64_t helps(Role& role, const Value& effect) {
    auto& skills = role.get<Skills>();
    int32_t id = effect["value"][0].i();
    if (!skills.level(id)) throw Refused{unknown};
    bool isBetter = skills.level(id + SkillConst::secret);  // he has gone on to another one
    if (isBetter || !skills.lacks(id)) throw Refused{fullyPractised};
    return Growth::portions(skills.lacks(id), effect["value"][1].i());
}
const OnUse reads("skillbook", helps, [](Role& role, const Value& effect, int32_t count) {
    role.get<Skills>().practise(effect["value"][0].i(), effect["value"][1].i() * count);
});

const OnDeed grew([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Reached) role.get<Skills>().learnByLevel();
});

}  // namespace skills

std::vector<SkillLevel> Skills::list() {
    learnByLevel();
    std::vector<SkillLevel> all;
    for (const auto& [id, skill] : learned_)
        all.push_back(
            {id, skill.lvl, skill.exp, static_cast<int32_t>(std::max<int64_t>(readyAt_[id] - role_.server.now(), 0))});
    return all;
}

int32_t Skills::level(int32_t id) {
    if (learned_.empty()) learnByLevel();
    auto skill = learned_.find(id);
    return skill == learned_.end() ? 0 : skill->second.lvl;
}

void Skills::learnByLevel() {
    bool isNew = learned_.empty();
    for (const Value::Field& row : table("skill").fields()) {
        int32_t type = row.value.i("type"), level = row.value.i("learn_level");
        if ((type && type != role_.record.faction) || !level || level > role_.record.lvl) continue;
        bool isBook = !table("skill")[row.key.i() - SkillConst::secret].isNull();
        if (isBook || learned_.count(row.key.i())) continue;
        if (!isNew && level > 1) learn(row.key.i());
        else learned_[row.key.i()] = {};  // nobody wonders at what his class can always do
        if (!isNew && level == 1) tell(row.key.i());
    }
}

void Skills::learn(int32_t id) {
    learned_[id] = {};
    tell(id);
    role_.send(skillRose, id, 0);
    did(role_, Deed::Learned, id);
}

void Skills::tell(int32_t id) {
    role_.send(valuesChanged, role_.record.id, skills::practised, id, 0, learned_[id].lvl, learned_[id].exp);
}

int32_t Skills::lacks(int32_t id) const {
    auto skill = learned_.find(id);
    if (skill == learned_.end()) return 0;
    return std::max(skills::levelsOf(id)[skill->second.lvl - 1].i("exp") - skill->second.exp, 0);
}
void Skills::practise(int32_t id, int32_t exp) {
    int32_t gain = std::min(exp, lacks(id));
    if (!gain) return;
    learned_[id].exp += gain;
    tell(id);
}

void Skills::raise(int32_t id) {
    if (!level(id)) throw Refused{skills::unknown};
    Learned& skill = learned_[id];
    int32_t most = skills::levelsOf(id)[skill.lvl - 1].i("exp");
    if (!most || skill.exp < most) throw Refused{skills::notPractised};
    ++skill.lvl;
    skill.exp = 0;
    tell(id);
}

int32_t Skills::ofCombos(const char* bonus) const {
    int32_t sum = 0;
    for (const auto& [id, skill] : learned_)
        if (SkillConst::isHeJi(id)) sum += skills::levelsOf(id)[0].i(bonus);
    return sum;
}

void Skills::use(int32_t id) {
    const Value& limit = table("skill")[id]["limit"];
    int64_t now = role_.server.now();
    bool isCombo = SkillConst::isHeJi(id);
    int32_t job = isCombo ? 0 : table("skill")[id].i("type");  // he may have learned it as somebody else
    if (!level(id) || (job && job != role_.record.faction)) throw Refused{skills::unknown};
    int64_t& readyAt = readyAt_[isCombo ? int32_t{SkillConst::ZhenBaoSkill} : id];
    if (readyAt > now + skills::early) throw Refused{skills::notReady};
    if (role_.record.mp < limit.i("magic")) throw Refused{skills::noMana};
    if (!blows_.allows(now, SkillConst::Attacktimer)) throw Refused{skills::notReady};
    int64_t cooling = 100 - (isCombo ? ofCombos("shuxing3") : 0);  // all of them cool as one
    readyAt = now + limit.i("cool") * cooling / 100;
    if (!limit.i("magic")) return;
    role_.record.mp -= limit.i("magic");
    role_.send(valuesChanged, role_.record.id, skills::manaChanged, 0, 0, role_.record.mp);
}

}  // namespace demo
