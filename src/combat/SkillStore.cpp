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
constexpr int32_t passiveSkill = 411000104;  // it works by itself, and needs none on the bar

int32_t slotOf(int32_t place) { return place + (std::max(myself().faction, 1) - 1) * SkillStore::perClass; }

bool mayBeReplaced(int32_t id) {
    return id != SkillConst::PRODUCE_SKILL && id != SkillConst::BASIC_SKILL && SkillUtil::isBaseSFunkill(id);
}
int32_t successor(int32_t id) { return table("skill")[id].i("pre_skill"); }

SkillStore::Skill findIn(const SkillStore::Skills& skills, int32_t id) {
    auto found = std::ranges::find_if(skills, [id](const auto& skill) { return skill->id == id; });
    return found == skills.end() ? nullptr : *found;
}

const OnFight practised(15, [](PlayerData&, int32_t id, int32_t, int32_t lvl, int32_t exp) {
    session<SkillStore>().changeskill(id, lvl, exp);
});

}  // namespace

SkillStore::SkillStore() {
    for (int32_t faction = 1; faction <= 3; ++faction) skills_[faction - 1] = SkillUtil::getSkillList(faction);
    // What he has learned while the link was lost is told to who comes back.
    reply(Events::skill_info_sendjichu, [this](const std::vector<SkillLevel>& levels, Asked<int32_t> isBack) {
        for (const SkillLevel& level : levels)
            if (Skill own = getSkillvo(level.id); isBack && own && !own->lvl && level.lvl) tellLearned(level.id);
    });
    reply(Events::skill_info_sendjichu, *this, &SkillStore::SkillData);
    reply(skillRose, *this, &SkillStore::learned);
    reply(listHotkeys, [this](const std::vector<Hotkey>& keys) {
        std::map<int32_t, int32_t> all;
        for (const Hotkey& key : keys) all[key.index] = key.id;
        for (auto [index, id] : hotkeys_)
            if (id != before_[index]) all[index] = id;  // he has set it since he asked
        hotkeys_ = all;
        isBarRead_ = true;
        SomeChosse();
        SendEvent(Events::Hotkeyinit);
    });
    refused(Events::upgrade_skilllevel, [](int32_t) { SendEvent(Events::upskillshibai_lvl); });
    addEvent(Events::skill_isuplevel, [] { SendEvent(Events::skill_isuplevelshow); });
}

void SkillStore::start() {
    bool isBack = std::exchange(isBarRead_, false);
    if (isBack) before_ = hotkeys_;
    con.Send(Events::skill_info_sendjichu, Aside{int32_t{isBack}});
    con.Send(listHotkeys);
}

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

// What all classes have stands in the list of each.
SkillStore::Skills SkillStore::entriesOf(int32_t id) const {
    Skills all;
    for (const Skills& skills : skills_)
        if (Skill skill = findIn(skills, id); skill && (SkillConst::isHejiSkill(id) || skill == getSkillVoByAll(id)))
            all.push_back(skill);
    return all;
}

void SkillStore::SkillData(const std::vector<SkillLevel>& levels) {
    auto& cooling = session<CoolManager>();
    for (const SkillLevel& level : levels) {
        for (const Skill& skill : entriesOf(level.id)) {
            skill->lvl = level.lvl;
            skill->exp = level.exp;
        }
        if (level.cool <= 0 || cooling.isCool(level.id)) continue;
        cooling.StartCool(level.id, level.cool);  // he has used it before he came back
        SendEvent(Events::Start3DCool, level.id);
    }
    SendEvent(Events::hejiSkillChange);
    SomeChosse();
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

// Its level comes as a change to the player himself, mostly before.
void SkillStore::learned(int32_t id, int32_t exp) {
    for (const Skill& skill : entriesOf(id)) {
        skill->exp = exp;
        if (SkillConst::isHeJi(id)) skill->lvl = 1;
    }
    if (Skill skill = getSkillVoByAll(id)) {
        SendEvent(Events::skill_change, skill);
        if (SkillConst::isHeJi(id)) {
            SendEvent(Events::hejiSkillChange);
            SendEvent(r_zhenbaoskill);
        }
        SendEvent(Events::skill_isuplevel);
        if (!skill->lvl || (skill->lvl == 1 && !exp)) tellLearned(id);  // else he has known it, and gets better
    }
    if (has(SkillConst::FunBasearr, id) && getSkillvo(id)) session<FightControl>().setBaseID(id);
    SomeChosse();
}

void SkillStore::tellLearned(int32_t id) {
    constexpr int32_t passive = 4;
    int32_t plain = id - SkillConst::secret;  // who doesn't want it to be used by itself wants no better one, either
    if (SkillUtil::isAtuoSkill(plain, myself().faction) && FuzhuDatacontrol::autoSkillIndex(plain) < 0)
        FuzhuDatacontrol::addAutoSkill(id, false);
    const Value& row = table("skill")[id];
    if (!row.isNull() && row.i("attacktype") != passive && !SkillConst::isHeJi(id))  // those have a button of their own
        doOnce(100, [this, id = int64_t{id}] { addSkillAlert(static_cast<int32_t>(id)); });
}

void SkillStore::chooseBase() {
    constexpr int32_t bases[] = {SkillConst::CISHA, SkillConst::LEIDIAN, SkillConst::HUOFU};
    int32_t base = haveSkillMax(bases[std::clamp(myself().faction, 1, 3) - 1]);
    session<FightControl>().setBaseID(isLearned(base) ? base : SkillConst::BASIC_SKILL);
}

void SkillStore::SomeChosse() {
    Skills& skills = skills_[std::clamp(myself().faction, 1, 3) - 1];
    std::vector<int32_t> best;
    for (const Skill& skill : skills)
        if (mayBeReplaced(skill->id) && successor(skill->id) <= 0 && skill->lvl > 0) best.push_back(skill->id);
    auto isReplaced = [&](int32_t id) { return mayBeReplaced(id) && has(best, successor(id)); };
    drop(skills, [&](const Skill& skill) { return isReplaced(skill->id); });
    for (int32_t place = 1; place <= perClass; ++place)
        if (int32_t id = getHotKeyByIndex(slotOf(place)); isReplaced(id) && successor(id) != passiveSkill)
            setCurrFunHotKey(place, successor(id));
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
    bool isOfOtherClass = !getSkillvo(id);  // he has changed it since he learned that
    if (!isBarRead_ || isOfOtherClass || SkillConst::isSecretOrPlain(id, SkillConst::GONGSHA)) return -1;
    std::vector<int32_t> bar = getHotKey();
    auto free = std::ranges::find_if(bar, [this](int32_t there) { return !there || !getSkillvo(there); });
    return free == bar.end() ? -1 : static_cast<int32_t>(free - bar.begin());
}

double SkillStore::getCDskill(int32_t id) const {
    double left = session<CoolManager>().timeover(id);
    return left > 0 ? (static_cast<double>(GlobalConfig::serverTime()) + left) / 1000 : 0;
}

static const Controller<SkillStore> skillStore;
static const OfUse books(
    "skillbook",
    [](const Value& effect) {
        auto skill = session<SkillStore>().getSkillVoByAll(effect["value"][0].i());
        bool isLearned = skill && skill->lvl > 0;  // else the server says what he lacks
        return isLearned ? Growth::portions(skill->maxexp() - skill->exp, effect["value"][1].i()) : 1;
    },
    "熟练度已满，请先升级技能");
static const Answer known(ItemUtil::isLearned, [](int32_t id) { return session<SkillStore>().isLearned(id); });

static const OnScript<Hotkey> addHotkey("s_addhotkey",
                                        [](const Hotkey& key) { session<SkillStore>().setHotkey(key.index, key.id); });
static const OnScript<int32_t> dropHotkey("deltehotkey",
                                          [](int32_t index) { session<SkillStore>().setHotkey(index, 0); });
// The list has all that a class can learn, so nothing has to be added to it.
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
