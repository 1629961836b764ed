#include "combat/FightConfig.h"

#include "base/lists.h"
#include "combat/attackRules.h"
#include "combat/events.h"
#include "combat/FightControl.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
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

// Texts: why a target can't be selected.
constexpr int32_t lockedToAnother = 215365, ofTeam = 20112, petOfTeam = 201120;
constexpr size_t mostSwipes = 30;  // after so many swipes the first target can be selected again

bool isLiving(const Thing& thing) {
    auto* animal = dynamic_cast<const Animal*>(&thing);
    return animal && !animal->isDied();
}
// The other player with this id; null when he isn't in view or is dead.
User* livingUser(int64_t id) {
    Thing* thing = id ? ThingUtil::getThingById(id) : nullptr;
    bool isLivingUser = thing && thing->data().kind == AnKind::USER && isLiving(*thing);
    return isLivingUser ? static_cast<User*>(thing) : nullptr;
}
int distanceTo(const Thing& thing) { return MapUtil::getPathDistance(avatar().pathPosition, thing.pathPosition); }

bool hasSelectionArrow(const Thing& thing) {
    constexpr AnKind::Kind kinds[] = {AnKind::MONSTER, AnKind::USER, AnKind::PET};
    return has(kinds, thing.data().kind);
}

// The data for the portrait of a boss. Null when the thing isn't a boss, and in the tower, where bosses have no
// portrait.
const AnData* bossPortraitOf(Thing* thing) {
    constexpr int32_t towerScenes = 209;  // the first digits of the scenes of all floors
    auto* animal = dynamic_cast<Animal*>(thing);
    bool isTower = MapUtil::here() / 100 == towerScenes;
    bool isBoss = animal && AnKind::isBoss(animal->data().cid);
    return isBoss && !isTower ? &animal->anData() : nullptr;
}

// A warrior can charge his blade with fire (烈火) or sunlight (逐日). His next blow then hits the area of that skill
// instead of its own. Returns that skill, or null when `skill` keeps its own area.
SkillStore::Skill areaSkillOnBlade(const SkillVO& skill) {
    int32_t mark = session<FightControl>().stateId;
    if (myself().faction != SkillUtil::Warrior || !mark) return nullptr;
    bool keepsItsArea = SkillConst::isSecretOrPlain(skill.id, SkillConst::KAITIAN) ||
                        SkillConst::isSecretOrPlain(skill.id, SkillConst::ChongZhuang) || SkillConst::isHeJi(skill.id);
    if (keepsItsArea) return nullptr;
    auto& store = session<SkillStore>();
    int32_t onBlade = mark == SkillConst::OfZHURI ? SkillConst::ZHURI : SkillConst::LIEHUO;
    return store.getSkillvo(store.haveSkillMax(onBlade));
}

// True if the thing lies in a direction that the skill hits. Some skills only hit where the player's role looks: on a
// straight line, or in the half circle of the half-moon blow (半月). All other skills hit in every direction.
bool isInDirection(const SkillVO& skill, const Thing& thing, int radius) {
    Player& player = avatar();
    if (has(SkillConst::LineSkill, skill.id))
        return FightConfig::isLIne(player.pathPosition, thing.pathPosition, player.Dir(), radius);
    if (skill.id != SkillConst::BANYUE) return true;
    int direction = MapUtil::getDirByPixel({player.x(), player.y()}, {thing.x(), thing.y()});
    return has(MapUtil::getCanAttackDir(player.Dir()), direction);
}

// How many cells around its centre a skill hits. For most skills that begin at the attacker the attack distance is
// added.
int radiusOf(const SkillVO& skill) {
    constexpr int widest = 7;
    bool isRangeComplete = !skill.isnear() || SkillConst::isSecretOrPlain(skill.id, SkillConst::CISHA) ||
                           SkillConst::isSecretOrPlain(skill.id, SkillConst::ZHURI);
    int radius = isRangeComplete ? skill.range : skill.attackDis + skill.range;
    return std::min(radius, widest);
}

}  // namespace

Thing* FightConfig::selected() const { return selectedId_ ? ThingUtil::getThingById(selectedId_) : nullptr; }
Animal* FightConfig::foe() const {
    constexpr AnKind::Kind fightingKinds[] = {AnKind::MONSTER, AnKind::USER, AnKind::PET, AnKind::DART};
    auto* target = dynamic_cast<Animal*>(selected());
    if (!target || target->isDied()) return nullptr;
    if (!has(fightingKinds, target->data().kind) || ThingUtil::isPeaceful(*target)) return nullptr;
    bool isCart = target->data().kind == AnKind::DART;
    bool isOwnCart = isCart && static_cast<DartData&>(target->data()).ownerId == myself().id;
    return isOwnCart ? nullptr : target;
}
bool FightConfig::isStruck() const {
    constexpr double longestPause = 3000;  // milliseconds between two blows of the slowest attacker
    return CacheTimer::time - struckAt < longestPause;
}
User* FightConfig::getLockUser() const { return livingUser(lastUserID); }
User* FightConfig::getSelectUser() const { return livingUser(selectedId_); }
User* FightConfig::getCanAttackUser() const { return livingUser(attackerId_); }

// Returns true if the thing can be selected. It can't if the selection is locked to another player, or if the thing
// belongs to the player's team. Then the player is told why.
bool FightConfig::checkChoice(const Thing& thing) const {
    bool isLockedToAnother = lastUserID && thing.key.id != lastUserID;
    if (thing.data().kind == AnKind::USER && isLockedToAnother) {
        alertLanguage(lockedToAnother);
        return false;
    }
    bool isOfTeam = MapUtil::here() == Map_SangShi1 && session<WarVar>().isOfTeam(thing);
    if (isOfTeam) alertLanguage(thing.data().kind == AnKind::PET ? petOfTeam : ofTeam);
    return !isOfTeam;
}

// Shows or hides the marks of a selected thing: a ring under its feet, and an arrow over its head. Also watches whether
// it dies or disappears, because then the selection ends.
void FightConfig::mark(Thing& thing, bool on) {
    thing.selecte(on);                                 // the ring
    if (hasSelectionArrow(thing)) thing.selecte1(on);  // the arrow
    // Pets have no names in battles, but a selected pet always has one.
    if (thing.data().kind == AnKind::PET) {
        if (on) thing.sprite.ShowName(true);
        else thing.showname(true);  // shows the name, except in battles
    }
    auto* animal = dynamic_cast<Animal*>(&thing);
    if (!animal || !on) return;
    animal->onTargetDead.add(then(&FightConfig::forget));
    animal->onTargetGone.add(then(&FightConfig::forget));
    session<ThingSprite>().onHidden.add(then(&FightConfig::hidden));
}

void FightConfig::hurtBy(User& user) {
    attackerId_ = user.key.id;
    user.onTargetGone.add(then(&FightConfig::forget));
}

void FightConfig::beginDuel() {
    BattlePhases::here().pkstate = true;
    if (!getLockUser()) SendEvent(Events::clearSuoding);  // the selection was locked to somebody who isn't here
    if (User* opponent = rival()) selectID(opponent->key.id);
}

User* FightConfig::rival() const {
    if (!BattlePhases::here().pkstate) return nullptr;
    for (Thing* user : ThingUtil::getThingsByKind(AnKind::USER))
        if (canAttack(user, SkillConst::BASIC_SKILL)) return static_cast<User*>(user);
    return nullptr;
}

// Called when a marked or attacking role has died or has gone away.
void FightConfig::forget(int64_t id) {
    if (id == attackerId_) attackerId_ = 0;
    if (id == selectedId_) selectID(0);
}

// Called when a thing is hidden, though it is still there. Living players stay selected, everything else doesn't.
void FightConfig::hidden(int64_t id) {
    if (id == selectedId_ && !getSelectUser()) clearSelectID();
}

void FightConfig::selectID(int64_t id) {
    if (id == myself().id || id == selectedId_) return;
    Thing* previous = selected();
    Thing* target = id ? ThingUtil::getThingById(id) : nullptr;
    if (target && !checkChoice(*target)) return;
    selectedId_ = id;
    if (previous) mark(*previous, false);
    if (target) mark(*target, true);
    if (target && target->data().kind == AnKind::MONSTER) lastAttackID = id;
    tellSelected();
}

void FightConfig::tellSelected() {
    Thing* target = selected();
    bool isUser = target && target->data().kind == AnKind::USER;
    // The portraits of players and bosses stand in the same place, so the former portrait is hidden first.
    if (isUser) {
        SendEvent(Events::Click_Boss, nullptr);
        SendEvent(Events::Click_other, &static_cast<User*>(target)->anData());
    } else {
        SendEvent(Events::Click_other, nullptr);
        SendEvent(Events::Click_Boss, bossPortraitOf(target));
    }
}

// Updates the portrait when the life of the selected target has changed.
static const OnFight lifeChanged(1, [](int64_t id) {
    auto& config = session<FightConfig>();
    if (id == config.selectID()) config.doFrameOnce(1, &FightConfig::tellSelected);
});

void FightConfig::clearSelectID() {
    selectID(0);
    lastAttackID = 0;
    wasUserSwipe_ = false;
    selectedBySwipe_.clear();
}

// The players or monsters that the next swipe can select: bosses first, then by distance. Those that the last swipes
// have selected are left out.
std::vector<Thing*> FightConfig::targetsForSwipe(AnKind::Kind kind) const {
    std::vector<Thing*> found;
    for (Thing* thing : session<ThingSprite>().thingList()) {
        bool isCandidate = thing->data().kind == kind && isLiving(*thing) && !has(selectedBySwipe_, thing->key.id);
        if (isCandidate && canAttack(thing, SkillConst::BASIC_SKILL)) found.push_back(thing);
    }
    auto bossesThenNearest = [](const Thing* thing) {
        bool isBoss = static_cast<const Animal*>(thing)->anData().boss;
        return std::pair(!isBoss, distanceTo(*thing));
    };
    sortBy(found, bossesThenNearest);
    return found;
}

// The player has swiped over the attack button to select the next player or monster.
void FightConfig::autoSelectThing(bool isUser) {
    if (wasUserSwipe_ != isUser) {
        wasUserSwipe_ = isUser;
        selectedBySwipe_.clear();
    }
    std::vector<Thing*> found = targetsForSwipe(isUser ? AnKind::USER : AnKind::MONSTER);
    if (found.empty()) {
        alertLanguage(Texts::noTarget);
        selectedBySwipe_.clear();  // the next swipe begins with the first target again
        return avatar().body->addeffect(EffectUtil::getEffect(isUser ? "xuanze_wj" : "xuanze_guai"));
    }
    session<FightControl>().cancelAttack();
    int64_t best = found[0]->key.id;
    selectID(best);
    selectedBySwipe_.push_back(best);
    // When more than half of the targets have been selected, the next swipe begins with the best one again.
    if (selectedBySwipe_.size() > std::min(found.size(), mostSwipes)) selectedBySwipe_.clear();
}

// Adds everybody whom a blow hits to `targets`. If a warrior's blade is charged with another skill, that skill decides
// how large the area is and how many targets there can be.
void FightConfig::getCanattanimal(Cell centre, const SkillVO& skill, std::vector<int64_t>& targets,
                                  int32_t most) const {
    SkillStore::Skill onBlade = areaSkillOnBlade(skill);
    const SkillVO& areaSkill = onBlade ? *onBlade : skill;
    if (onBlade) most = onBlade->num;
    int radius = radiusOf(areaSkill);
    for (const Thing* thing : session<ThingSprite>().thingList()) {
        if (static_cast<int32_t>(targets.size()) >= most) return;
        if (has(targets, thing->key.id) || !isLiving(*thing)) continue;
        bool isInArea =
            MapUtil::canReach(centre, thing->pathPosition, radius) && isInDirection(areaSkill, *thing, radius);
        if (isInArea && canAttack(thing, skill.id)) targets.push_back(thing->key.id);
    }
}

// Returns the best monster in view to attack, or null: bosses come first, then the distance decides. `cid` limits the
// search to one kind of monster, 0 allows any.
Animal* FightConfig::getMonster(int32_t cid) {
    std::vector<Animal*> found;
    for (Thing* thing : session<ThingSprite>().thingList()) {
        int32_t monsterCid = thing->data().cid;
        bool isWantedKind = !cid || monsterCid == cid;
        if (thing->data().kind != AnKind::MONSTER || !isLiving(*thing) || !isWantedKind) continue;
        if (AnKind::isBoss3(monsterCid)) continue;  // special bosses, which are only attacked by hand
        if (canAttack(thing, SkillConst::BASIC_SKILL) && !isAsleep(*thing))
            found.push_back(static_cast<Animal*>(thing));
    }
    auto bossesThenNearest = [](const Animal* animal) {
        return std::pair(-animal->anData().boss, distanceTo(*animal));
    };
    sortBy(found, bossesThenNearest);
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
