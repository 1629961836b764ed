// Skills of a character: learning them by level, practising and raising them, and using them in a fight.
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

// Texts of refusals.
constexpr int32_t unknown = -1351, noMana = -1310, notReady = -1354, notPractised = -1352, fullyPractised = -1355;
constexpr int32_t manaChanged = 2, practiceChanged = 15;  // the message valuesChanged reports these kinds of change
constexpr int64_t clientAhead = 100;                      // a client may use a skill this many milliseconds too early

const Value& levelsOf(int32_t id) { return table("skill_prop")[id]; }

const OnCommand list(Events::skill_info_sendjichu, [](Role& role) { return role.get<Skills>().list(); });

const OnCommand raise(Events::upgrade_skilllevel, [](Role& role, int32_t id) { role.get<Skills>().raise(id); });

const OnCommand hotkeys(listHotkeys, [](Role& role) {
    std::vector<Hotkey> keys;
    for (auto [index, id] : role.get<Skills>().hotkeys) keys.push_back({index, id});
    return keys;
});

const OnCommand setHotkey(saveHotkey, [](Role& role, const Hotkey& key) {
    constexpr int32_t lastKey = 14;  // the first keys are for skills, the last two for potions
    if (key.index < 1 || key.index > lastKey) throw Refused{unknown};
    auto& keys = role.get<Skills>().hotkeys;
    if (key.id) keys[key.index] = key.id;
    else keys.erase(key.index);
});

// The number of books that the player needs until the skill can be raised. Books are refused for a skill that he
// doesn't know, or can't practise any further.
int64_t usefulBooks(Role& role, const Value& effect) {
    auto& skills = role.get<Skills>();
    int32_t id = effect["value"][0].i(), expOfBook = effect["value"][1].i();
    if (!skills.level(id)) throw Refused{unknown};
    bool hasBetterOne = skills.level(id + SkillConst::secret);  // the improved form of this skill
    if (hasBetterOne || !skills.lacks(id)) throw Refused{fullyPractised};
    return Growth::portions(skills.lacks(id), expOfBook);
}
const OnUse reads("skillbook", usefulBooks, [](Role& role, const Value& effect, int32_t count) {
    int32_t id = effect["value"][0].i(), expOfBook = effect["value"][1].i();
    role.get<Skills>().practise(id, expOfBook * count);
});

const OnDeed grew([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Reached) role.get<Skills>().learnByLevel();
});

}  // namespace skills

std::vector<SkillLevel> Skills::list() {
    learnByLevel();
    std::vector<SkillLevel> skills;
    for (const auto& [id, skill] : learned_) {
        auto coolingFor = static_cast<int32_t>(std::max<int64_t>(readyAt_[id] - role_.server.now(), 0));
        skills.push_back({id, skill.lvl, skill.exp, coolingFor});
    }
    return skills;
}

int32_t Skills::level(int32_t id) {
    if (learned_.empty()) learnByLevel();
    auto skill = learned_.find(id);
    return skill == learned_.end() ? 0 : skill->second.lvl;
}

// Adds the skills of the player's class that his level brings. The client is told about them, except when a new
// character gets his first skills.
void Skills::learnByLevel() {
    bool isNewCharacter = learned_.empty();
    for (const Value::Field& row : table("skill").fields()) {
        int32_t id = row.key.i(), job = row.value.i("type"), level = row.value.i("learn_level");
        bool isOfClass = !job || job == role_.record.faction;
        if (!isOfClass || !level || level > role_.record.lvl) continue;
        // The improved form of another skill isn't learned by level, but from a book.
        bool isFromBook = !table("skill")[id - SkillConst::secret].isNull();
        if (isFromBook || learned_.count(id)) continue;
        bool isBasic = level == 1;  // such a skill isn't announced as a new one
        if (isNewCharacter) learned_[id] = {};
        else if (isBasic) {
            learned_[id] = {};
            tell(id);
        } else learn(id);
    }
}

void Skills::learn(int32_t id) {
    learned_[id] = {};
    tell(id);
    role_.send(skillRose, id, 0);
    did(role_, Deed::Learned, id);
}

// Sends the level and the practice of a skill.
void Skills::tell(int32_t id) {
    role_.send(valuesChanged, role_.record.id, skills::practiceChanged, id, 0, learned_[id].lvl, learned_[id].exp);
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

// Raises a skill by one level, for which it must have been practised enough.
void Skills::raise(int32_t id) {
    if (!level(id)) throw Refused{skills::unknown};
    Learned& skill = learned_[id];
    int32_t neededExp = skills::levelsOf(id)[skill.lvl - 1].i("exp");
    if (!neededExp || skill.exp < neededExp) throw Refused{skills::notPractised};
    ++skill.lvl;
    skill.exp = 0;
    tell(id);
}

// The sum of a bonus of all combo skills that the player has learned.
int32_t Skills::ofCombos(const char* bonus) const {
    int32_t sum = 0;
    for (const auto& [id, skill] : learned_)
        if (SkillConst::isHeJi(id)) sum += skills::levelsOf(id)[0].i(bonus);
    return sum;
}

// Uses a skill: takes its mana and begins its cooldown. The command is refused if the player can't use the skill now.
void Skills::use(int32_t id) {
    const Value& limit = table("skill")[id]["limit"];
    int32_t neededMana = limit.i("magic");
    int64_t now = role_.server.now();
    bool isCombo = SkillConst::isHeJi(id);
    // The player can't use a skill that he learned with another of his classes. Combo skills belong to no class.
    int32_t job = isCombo ? 0 : table("skill")[id].i("type");
    bool isOfClass = !job || job == role_.record.faction;
    if (!level(id) || !isOfClass) throw Refused{skills::unknown};
    int64_t& readyAt = readyAt_[isCombo ? int32_t{SkillConst::ZhenBaoSkill} : id];  // all combos cool down together
    if (readyAt > now + skills::clientAhead) throw Refused{skills::notReady};
    if (role_.record.mp < neededMana) throw Refused{skills::noMana};
    if (!blows_.allows(now, SkillConst::Attacktimer)) throw Refused{skills::notReady};
    int64_t coolingPercent = 100 - (isCombo ? ofCombos("shuxing3") : 0);
    readyAt = now + limit.i("cool") * coolingPercent / 100;
    if (!neededMana) return;
    role_.record.mp -= neededMana;
    role_.send(valuesChanged, role_.record.id, skills::manaChanged, 0, 0, role_.record.mp);
}

}  // namespace demo
