#include "combat/SkillStore.h"

#include "base/lists.h"
#include "base/maps.h"
#include "combat/events.h"
#include "combat/FightControl.h"
#include "combat/messages.h"
#include "combat/SkillAlertS.h"
#include "combat/SkillUtil.h"
#include "config/GlobalConfig.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "script/Offer.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/replication/updates.h"

namespace {

const Refusal skillLists(Silent, {Events::skill_info_sendjichu, skillRose});

const ScriptEvent<> r_zhenbaoskill("r_zhenbaoskill");
constexpr int32_t passiveSkill = 411000104;  // replaces a skill on the bar, but needs no place itself

// Each class has four places on the skill bar, counted from 1. Returns the slot for such a place of the player's
// present class.
int32_t slotOf(int32_t place) { return place + (std::max(myself().faction, 1) - 1) * SkillStore::perClass; }

bool mayBeReplaced(int32_t id) {
    return id != SkillConst::PRODUCE_SKILL && id != SkillConst::BASIC_SKILL && SkillUtil::isBaseSFunkill(id);
}
// The better skill that replaces this one when the player has learned it; 0 or less for none.
int32_t successor(int32_t id) { return table("skill")[id].i("pre_skill"); }

SkillStore::Skill findIn(const SkillStore::Skills& skills, int32_t id) {
    auto found = std::ranges::find_if(skills, [id](const auto& skill) { return skill->id == id; });
    return found == skills.end() ? nullptr : *found;
}

const OnFight practised(15, [](PlayerData&, int32_t id, int32_t, int32_t lvl, int32_t exp) {
    session<SkillStore>().changeskill(id, lvl, exp);
});

}  // namespace

// Takes the server's answers about skills and the skill bar.
SkillStore::SkillStore() {
    for (int32_t faction = 1; faction <= 3; ++faction) skills_[faction - 1] = SkillUtil::getSkillList(faction);
    // After a lost connection the list can have skills that the player has learned meanwhile. They are shown to him.
    // This handler comes before SkillData(), because it compares the list with the former levels.
    reply(Events::skill_info_sendjichu, [this](const std::vector<SkillLevel>& levels, Asked<int32_t> isReconnected) {
        if (!isReconnected) return;
        for (const SkillLevel& level : levels) {
            Skill skill = getSkillvo(level.id);
            bool isNew = skill && !skill->lvl && level.lvl;
            if (isNew) tellLearned(level.id);
        }
    });
    reply(Events::skill_info_sendjichu, *this, &SkillStore::SkillData);
    reply(skillRose, *this, &SkillStore::learned);  // a skill was learned or practised
    reply(listHotkeys, *this, &SkillStore::barRead);
    refused(Events::upgrade_skilllevel, [](int32_t) { SendEvent(Events::upskillshibai_lvl); });
    addEvent(Events::skill_isuplevel, [] { SendEvent(Events::skill_isuplevelshow); });
}

void SkillStore::start() {
    bool isReconnected = isBarRead_;
    isBarRead_ = false;
    if (isReconnected) askedHotkeys_ = hotkeys_;
    con.Send(Events::skill_info_sendjichu, Aside{int32_t{isReconnected}});
    con.Send(listHotkeys);
}

// Keeps the bar as the server has sent it. Slots that the player has changed since the question stay as they are.
void SkillStore::barRead(const std::vector<Hotkey>& keys) {
    std::map<int32_t, int32_t> slots;
    for (const Hotkey& key : keys) slots[key.index] = key.id;
    for (auto [index, id] : hotkeys_)
        if (id != askedHotkeys_[index]) slots[index] = id;
    hotkeys_ = slots;
    isBarRead_ = true;
    SomeChosse();
    SendEvent(Events::Hotkeyinit);
}

SkillStore::Skills& SkillStore::ownSkills() { return skills_[std::clamp(myself().faction, 1, 3) - 1]; }

const SkillStore::Skills& SkillStore::getSkill(int32_t faction) const {
    return skills_[std::clamp(faction ? faction : myself().faction, 1, 3) - 1];
}
SkillStore::Skill SkillStore::getSkillvo(int32_t id) const { return findIn(getSkill(), id); }

SkillStore::Skill SkillStore::getSkillVoByAll(int32_t id) const {
    for (int32_t faction : session<UserData>().funArr)
        if (Skill skill = findIn(getSkill(faction), id)) return skill;
    return getSkillvo(id);
}

bool SkillStore::isLearned(int32_t id) const {
    Skill skill = getSkillvo(id);
    return skill && skill->lvl > 0;
}
int32_t SkillStore::haveSkillMax(int32_t id) const {
    return isLearned(id + SkillConst::secret) ? id + SkillConst::secret : id;
}

// The entries of a skill in the lists of all classes. A combined skill of player and hero has an entry in each list.
// For any other skill only the entry in the list of its own class counts.
SkillStore::Skills SkillStore::entriesOf(int32_t id) const {
    Skills entries;
    for (const Skills& skills : skills_) {
        Skill skill = findIn(skills, id);
        bool counts = skill && (SkillConst::isHejiSkill(id) || skill == getSkillVoByAll(id));
        if (counts) entries.push_back(skill);
    }
    return entries;
}

// Keeps the levels that the server has sent, and continues cooldowns from before the login.
void SkillStore::SkillData(const std::vector<SkillLevel>& levels) {
    auto& cooling = session<CoolManager>();
    for (const SkillLevel& level : levels) {
        for (const Skill& skill : entriesOf(level.id)) {
            skill->lvl = level.lvl;
            skill->exp = level.exp;
        }
        if (level.cool <= 0 || cooling.isCool(level.id)) continue;
        cooling.StartCool(level.id, level.cool);
        SendEvent(Events::Start3DCool, level.id);
    }
    SendEvent(Events::hejiSkillChange);
    SomeChosse();  // removes skills that better ones have replaced
    chooseBase();
    SendEvent(Events::skill_isuplevelshow);
}

void SkillStore::changeskill(int32_t id, int32_t lvl, int32_t exp) {
    Skill skill = getSkillvo(id);
    if (!skill) return;
    skill->lvl = lvl;
    skill->exp = exp;
    SendEvent(Events::skill_change, skill);
    if (SkillConst::isHeJi(id)) SendEvent(r_zhenbaoskill);
    SendEvent(Events::skill_isuplevel);
}

// A skill was learned or practised. The server sends its level as a change of the role, mostly before this message.
void SkillStore::learned(int32_t id, int32_t exp) {
    bool isCombined = SkillConst::isHeJi(id);
    for (const Skill& skill : entriesOf(id)) {
        skill->exp = exp;
        if (isCombined) skill->lvl = 1;
    }
    if (Skill skill = getSkillVoByAll(id)) {
        SendEvent(Events::skill_change, skill);
        if (isCombined) {
            SendEvent(Events::hejiSkillChange);
            SendEvent(r_zhenbaoskill);
        }
        SendEvent(Events::skill_isuplevel);
        bool isJustLearned = skill->lvl == 1 && !exp;
        bool isNew = !skill->lvl || isJustLearned;  // without a level the change of the role hasn't come yet
        if (isNew) tellLearned(id);
    }
    bool isBasicAttack = has(SkillConst::FunBasearr, id);
    if (isBasicAttack && getSkillvo(id)) session<FightControl>().setBaseID(id);
    SomeChosse();  // removes skills that better ones have replaced
}

// Shows the player a new skill, and allows its automatic use. If he has forbidden that for the plain form of the skill,
// it stays forbidden for the improved form.
void SkillStore::tellLearned(int32_t id) {
    constexpr int32_t passive = 4;
    int32_t plainForm = id - SkillConst::secret;
    bool isForbidden =
        SkillUtil::isAtuoSkill(plainForm, myself().faction) && FuzhuDatacontrol::autoSkillIndex(plainForm) < 0;
    if (isForbidden) FuzhuDatacontrol::addAutoSkill(id, false);
    const Value& row = table("skill")[id];
    bool isForBar = !row.isNull() && row.i("attacktype") != passive && !SkillConst::isHeJi(id);
    if (isForBar) doOnce(100, [this, id = int64_t{id}] { addSkillAlert(static_cast<int32_t>(id)); });
}

// Selects the basic attack of the player's class, or the one of all classes if he hasn't learned that yet.
void SkillStore::chooseBase() {
    constexpr int32_t bases[] = {SkillConst::CISHA, SkillConst::LEIDIAN, SkillConst::HUOFU};
    int32_t base = haveSkillMax(bases[std::clamp(myself().faction, 1, 3) - 1]);
    session<FightControl>().setBaseID(isLearned(base) ? base : SkillConst::BASIC_SKILL);
}

// Removes skills that a better one has replaced, from the list and from the bar. The better one takes their places.
void SkillStore::SomeChosse() {
    std::vector<int32_t> bestSkills;
    for (const Skill& skill : ownSkills()) {
        bool isBest = mayBeReplaced(skill->id) && successor(skill->id) <= 0;
        if (isBest && skill->lvl > 0) bestSkills.push_back(skill->id);
    }
    auto isReplaced = [&](int32_t id) { return mayBeReplaced(id) && has(bestSkills, successor(id)); };
    drop(ownSkills(), [&](const Skill& skill) { return isReplaced(skill->id); });
    for (int32_t place = 1; place <= perClass; ++place) {
        int32_t id = getHotKeyByIndex(slotOf(place));
        if (isReplaced(id) && successor(id) != passiveSkill) setCurrFunHotKey(place, successor(id));
    }
}

void SkillStore::setHotkey(int32_t index, int32_t id, bool sendEvent) {
    hotkeys_[index] = id;
    if (!sendEvent) return;
    con.Save(saveHotkey, Hotkey{index, id});
    if (index >= HotKeyPro1) SendEvent(Events::add_hotkey, index, id);
}

int32_t SkillStore::getHotKeyByIndex(int32_t index) const { return valueIn(hotkeys_, index); }

int32_t SkillStore::getProHotKeyIndex(int32_t id) const {
    for (const auto& [index, key] : hotkeys_)
        if (key == id) return index;
    return -1;
}

void SkillStore::setCurrFunHotKey(int32_t place, int32_t id) {
    setHotkey(slotOf(place), id);
    SendEvent(Events::add_hotkey, place, id);
}

std::vector<int32_t> SkillStore::getHotKey() const {
    std::vector<int32_t> ids;
    for (int32_t place = 1; place <= perClass; ++place) ids.push_back(getHotKeyByIndex(slotOf(place)));
    return ids;
}

int32_t SkillStore::AddSkillHotkey(int32_t id) const {
    bool isOfOtherClass = !getSkillvo(id);  // the player has changed his class since he learned the skill
    bool isPassive = SkillConst::isSecretOrPlain(id, SkillConst::GONGSHA);
    if (!isBarRead_ || isOfOtherClass || isPassive) return -1;
    std::vector<int32_t> bar = getHotKey();
    auto isFree = [this](int32_t content) { return !content || !getSkillvo(content); };
    auto free = std::ranges::find_if(bar, isFree);
    return free == bar.end() ? -1 : static_cast<int32_t>(free - bar.begin());
}

double SkillStore::getCDskill(int32_t id) const {
    double left = session<CoolManager>().timeover(id);
    return left > 0 ? (static_cast<double>(GlobalConfig::serverTime()) + left) / 1000 : 0;
}

static const Controller<SkillStore> skillStore;
// Calculates how many skill books the player can use at once, until the skill's experience is full. For a skill that he
// hasn't learned it is one.
static const OfUse books(
    "skillbook",
    [](const Value& effect) {
        int32_t skillId = effect["value"][0].i(), expPerBook = effect["value"][1].i();
        auto skill = session<SkillStore>().getSkillVoByAll(skillId);
        bool isLearned = skill && skill->lvl > 0;
        return isLearned ? Growth::portions(skill->maxexp() - skill->exp, expPerBook) : 1;
    },
    "熟练度已满，请先升级技能");
static const Answer known(ItemUtil::isLearned, [](int32_t id) { return session<SkillStore>().isLearned(id); });

static const OnScript<Hotkey> addHotkey("s_addhotkey",
                                        [](const Hotkey& key) { session<SkillStore>().setHotkey(key.index, key.id); });
static const OnScript<int32_t> dropHotkey("deltehotkey",
                                          [](int32_t index) { session<SkillStore>().setHotkey(index, 0); });
// Scripts call this to add a skill. The list has all skills of a class already, so only the level changes.
static const OfferAs changesSkill("ItemDataManager.changeskillZhenbao", [](int32_t id, int32_t lvl, int32_t exp) {
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill) return;
    skill->lvl = lvl;
    skill->exp = exp;
    SendEvent(Events::skill_change, skill);
    if (SkillConst::isHeJi(id)) SendEvent(r_zhenbaoskill);
});
static const OfferAs ofClass("ItemDataManager.getSkillByFun",
                             [](int32_t faction) { return session<SkillStore>().getSkill(faction); });
