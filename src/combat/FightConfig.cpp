#include "combat/FightConfig.h"

#include "base/lists.h"
#include "combat/attackRules.h"
#include "combat/events.h"
#include "combat/FightControl.h"
#include "combat/SkillStore.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/texts.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
#include "world/replication/updates.h"
#include "world/WarVar.h"

namespace {

constexpr int32_t lockedToAnother = 215365, ofTeam = 20112, petOfTeam = 201120;
constexpr size_t longestRound = 30;

bool isLiving(const Thing& thing) {
    auto* animal = dynamic_cast<const Animal*>(&thing);
    return animal && !animal->isDied();
}
User* userOf(int64_t id) {
    Thing* thing = id ? ThingUtil::getThingById(id) : nullptr;
    bool isThere = thing && thing->data().kind == AnKind::USER && isLiving(*thing);
    return isThere ? static_cast<User*>(thing) : nullptr;
}
int distanceTo(const Thing& thing) { return MapUtil::getPathDistance(avatar().pathPosition, thing.pathPosition); }

bool hasArrow(const Thing& thing) {
    constexpr AnKind::Kind kinds[] = {AnKind::MONSTER, AnKind::USER, AnKind::PET};
    return has(kinds, thing.data().kind);
}

// The other side's marks of a duel with a boss are not shown in the tower.
const AnData* bossOf(Thing* thing) {
    constexpr int32_t tower = 209;
    auto* animal = dynamic_cast<Animal*>(thing);
    bool isBoss = animal && AnKind::isBoss(animal->data().cid) && MapUtil::here() / 100 != tower;
    return isBoss ? &animal->anData() : nullptr;
}

// What a warrior has put on his blade decides whom the blow reaches.
SkillStore::Skill reachOf(const SkillVO& skill) {
    auto& store = session<SkillStore>();
    int32_t mark = session<FightControl>().stateId;
    bool isOwn = SkillConst::isSecretOrPlain(skill.id, SkillConst::KAITIAN) ||
                 SkillConst::isSecretOrPlain(skill.id, SkillConst::ChongZhuang) || SkillConst::isHeJi(skill.id);
    if (myself().faction != 1 || !mark || isOwn) return nullptr;
    return store.getSkillvo(store.haveSkillMax(mark == SkillConst::OfZHURI ? SkillConst::ZHURI : SkillConst::LIEHUO));
}

int radiusOf(const SkillVO& skill) {
    constexpr int widest = 7;
    bool isExact = !skill.isnear() || SkillConst::isSecretOrPlain(skill.id, SkillConst::CISHA) ||
                   SkillConst::isSecretOrPlain(skill.id, SkillConst::ZHURI);
    return std::min(isExact ? skill.range : skill.attackDis + skill.range, widest);
}

}  // namespace

Thing* FightConfig::selected() const { return selectedId_ ? ThingUtil::getThingById(selectedId_) : nullptr; }
Animal* FightConfig::foe() const {
    constexpr AnKind::Kind foes[] = {AnKind::MONSTER, AnKind::USER, AnKind::PET, AnKind::DART};
    auto* chosen = dynamic_cast<Animal*>(selected());
    if (!chosen || chosen->isDied() || !has(foes, chosen->data().kind) || ThingUtil::isPeaceful(*chosen))
        return nullptr;
    bool isOwnCart =
        chosen->data().kind == AnKind::DART && static_cast<DartData&>(chosen->data()).ownerId == myself().id;
    return isOwnCart ? nullptr : chosen;
}
bool FightConfig::isStruck() const {
    constexpr double pause = 3000;  // between the blows of the slowest
    return CacheTimer::time - struckAt < pause;
}
User* FightConfig::getLockUser() const { return userOf(lastUserID); }
User* FightConfig::getSelectUser() const { return userOf(selectedId_); }
User* FightConfig::getCanAttackUser() const { return userOf(lastAttmyID_); }

bool FightConfig::checkChoice(const Thing& thing) const {
    bool isOther = thing.data().kind == AnKind::USER && lastUserID && thing.key.id != lastUserID;
    if (isOther) {
        alertLanguage(lockedToAnother);
        return false;
    }
    bool isOfTeam = MapUtil::here() == Map_SangShi1 && session<WarVar>().isOfTeam(thing);
    if (isOfTeam) alertLanguage(thing.data().kind == AnKind::PET ? petOfTeam : ofTeam);
    return !isOfTeam;
}

void FightConfig::mark(Thing& thing, bool on) {
    thing.selecte(on);
    if (hasArrow(thing)) thing.selecte1(on);
    if (thing.data().kind == AnKind::PET) on ? thing.sprite.ShowName(true) : thing.showname(true);  // also in battles
    auto* animal = dynamic_cast<Animal*>(&thing);
    if (!animal || !on) return;
    animal->onTargetDead.add(then(&FightConfig::forget));
    animal->onTargetGone.add(then(&FightConfig::forget));
    session<ThingSprite>().onHidden.add(then(&FightConfig::hidden));
}

void FightConfig::hurtBy(User& user) {
    lastAttmyID_ = user.key.id;
    user.onTargetGone.add(then(&FightConfig::forget));
}

void FightConfig::beginDuel() {
    BattlePhases::here().pkstate = true;
    if (!getLockUser()) SendEvent(Events::clearSuoding);  // of somebody elsewhere
    if (User* other = rival()) selectID(other->key.id);
}

User* FightConfig::rival() const {
    if (!BattlePhases::here().pkstate) return nullptr;
    auto all = ThingUtil::getThingsByKind(AnKind::USER);
    auto found =
        std::ranges::find_if(all, [](const Thing* thing) { return canAttack(thing, SkillConst::BASIC_SKILL); });
    return found == all.end() ? nullptr : static_cast<User*>(*found);
}

void FightConfig::forget(int64_t id) {
    if (id == lastAttmyID_) lastAttmyID_ = 0;
    if (id == selectedId_) selectID(0);
}

// Only players are kept in mind when they are out of sight.
void FightConfig::hidden(int64_t id) {
    if (id == selectedId_ && !getSelectUser()) clearSelectID();
}

void FightConfig::selectID(int64_t id) {
    if (id == myself().id || id == selectedId_) return;
    Thing *before = selected(), *now = id ? ThingUtil::getThingById(id) : nullptr;
    if (now && !checkChoice(*now)) return;
    selectedId_ = id;
    if (before) mark(*before, false);
    if (now) mark(*now, true);
    if (now && now->data().kind == AnKind::MONSTER) lastAttackID = id;
    tellSelected();
}

void FightConfig::tellSelected() {
    Thing* now = selected();
    bool isUser = now && now->data().kind == AnKind::USER;
    if (isUser) SendEvent(Events::Click_Boss, nullptr);  // first goes the frame of the one before
    SendEvent(Events::Click_other, isUser ? &static_cast<User*>(now)->anData() : nullptr);
    if (!isUser) SendEvent(Events::Click_Boss, bossOf(now));
}

static const OnFight life(1, [](int64_t id) {
    auto& choice = session<FightConfig>();
    if (id == choice.selectID()) choice.doFrameOnce(1, &FightConfig::tellSelected);
});

void FightConfig::clearSelectID() {
    selectID(0);
    lastAttackID = 0;
    lastIsUser_ = false;
    selectArr_.clear();
}

void FightConfig::autoSelectThing(bool isUser) {
    if (lastIsUser_ != isUser) {
        lastIsUser_ = isUser;
        selectArr_.clear();
    }
    std::vector<Thing*> found;
    for (Thing* thing : session<ThingSprite>().thingList()) {
        bool isKind = thing->data().kind == (isUser ? AnKind::USER : AnKind::MONSTER);
        if (isKind && isLiving(*thing) && !has(selectArr_, thing->key.id) && canAttack(thing, SkillConst::BASIC_SKILL))
            found.push_back(thing);
    }
    if (found.empty()) {
        alertLanguage(Texts::noTarget);
        selectArr_.clear();
        return avatar().body->addeffect(EffectUtil::getEffect(isUser ? "xuanze_wj" : "xuanze_guai"));
    }
    session<FightControl>().cancelAttack();
    auto rank = [](const Thing* thing) {
        bool isBoss = static_cast<const Animal*>(thing)->anData().boss;
        return std::pair(!isBoss, distanceTo(*thing));
    };
    sortBy(found, rank);
    selectID(found[0]->key.id);
    selectArr_.push_back(found[0]->key.id);
    if (selectArr_.size() > std::min(found.size(), longestRound)) selectArr_.clear();
}

void FightConfig::getCanattanimal(Cell centre, const SkillVO& skill, std::vector<int64_t>& targets,
                                  int32_t most) const {
    SkillStore::Skill burning = reachOf(skill);
    const SkillVO& shape = burning ? *burning : skill;
    if (burning) most = burning->num;
    int radius = radiusOf(shape), direction = avatar().Dir();
    Cell own = avatar().pathPosition;
    auto reaches = [&](const Thing& thing) {
        if (has(SkillConst::LineSkill, shape.id)) return isLIne(own, thing.pathPosition, direction, radius);
        if (shape.id != SkillConst::BANYUE) return true;
        int to = MapUtil::getDirByPixel({avatar().x(), avatar().y()}, {thing.x(), thing.y()});
        return has(MapUtil::getCanAttackDir(direction), to);
    };
    for (const Thing* thing : session<ThingSprite>().thingList()) {
        if (static_cast<int32_t>(targets.size()) >= most) return;
        if (has(targets, thing->key.id) || !isLiving(*thing)) continue;
        if (MapUtil::canReach(centre, thing->pathPosition, radius) && reaches(*thing) && canAttack(thing, skill.id))
            targets.push_back(thing->key.id);
    }
}

Animal* FightConfig::getMonster(int32_t cid) {
    std::vector<Animal*> found;
    for (Thing* thing : session<ThingSprite>().thingList()) {
        if (thing->data().kind != AnKind::MONSTER || !isLiving(*thing) || AnKind::isBoss3(thing->data().cid)) continue;
        if (cid && thing->data().cid != cid) continue;
        if (canAttack(thing, SkillConst::BASIC_SKILL) && !isAsleep(*thing))
            found.push_back(static_cast<Animal*>(thing));
    }
    sortBy(found, [](const Animal* animal) { return std::pair(-animal->anData().boss, distanceTo(*animal)); });
    return found.empty() ? nullptr : found[0];
}

Cell FightConfig::getLinePoint(Cell from, int length, int direction) {
    if (direction < 1 || direction > 8) return from;
    Cell step = MapUtil::STEPS[direction];
    return {from.x + step.x * length, from.y + step.y * length};
}

bool FightConfig::isLIne(Cell from, Cell to, int direction, int distance) {
    for (int length = 0; length <= distance; ++length)
        if (getLinePoint(from, length, direction) == to) return true;
    return false;
}
