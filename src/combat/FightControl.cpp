#include "combat/FightControl.h"

#include "animations/AnConst.h"
#include "base/lists.h"
#include "combat/attackRules.h"
#include "combat/events.h"
#include "combat/FightConfig.h"
#include "combat/Gathering.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "combat/StateMap.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/room.h"
#include "screens/texts.h"
#include "script/PackageRule.h"
#include "script/ScriptEvents.h"
#include "world/entities/events.h"
#include "world/entities/FightPlay.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/events.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"
#include "world/replication/PlayerControl.h"

namespace {

const Refusal blows(Silent, {beginBlow, landBlow, useBuff});

constexpr int32_t usable = 1, notLearned = -1351, noMana = -1310, cooling = -1354, held = -1373;

const ScriptEvent<int32_t> skillselect("skillselect");
Place placeOf(Cell cell) { return {static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)}; }

const PackageRule tellsIt("AnimalScript", "isTongMengAtt");

// It may be the mode that he has chosen. Before a duel begins both know it.
void tellWhyNot(const Thing& target) {
    if (tellsIt(&target, 0, false, true).truthy()) return;
    SendEvent(Events::showpktishi);
    if (MapUtil::here() != Map_1v1) alertLanguage(whyNot(target));
}

const Answer fights(Fight::find, []() -> Fight* { return &session<FightControl>(); });

}  // namespace

FightControl::FightControl() {
    reply(beginBlow, [this](const Asked<AttackGo>& blow) {
        grantedAt_ = CacheTimer::time;  // the server counts from here on, and refuses one that comes too soon
        SkillUtil::startCool(blow->skillId);
    });
    refused(beginBlow, [this](int32_t code, const ScenePlace& place, const Asked<AttackGo>& blow) {
        if (!SkillConst::isHeJi(blow->skillId)) AlertCode(code);
        mayTryAgain(code, blow->skillId);
        refusedAttack(code, place, blow->skillId);
    });
    reply(landBlow, [](int64_t killed) {
        if (Thing* thing = ThingUtil::getThingById(killed))
            if (!table("robot")[thing->data().cid].b("isdead")) session<ThingSprite>().delAnimal(thing->key.id);
    });
    refused(landBlow, [this](int32_t code, const ScenePlace& place, const Asked<AttackGo>& blow) {
        refusedAttack(code, place, blow->skillId);
    });
    reply(useBuff, *this, &FightControl::buffCast);
    refused(useBuff, [this](int32_t code, Asked<int32_t> id) { mayTryAgain(code, id); });
    // He to whom the choice is locked has come back.
    reply(userCame, [this](const UserEnters& user) {
        if (user.id != session<FightConfig>().lastUserID) return;
        doFrameOnce(1, [] { session<FightConfig>().selectID(session<FightConfig>().lastUserID); });
    });
    addEvent(Events::player1attackbuf, &FightControl::showMark);
    addEvent(Events::upPlayerfun, &FightControl::funChange);
    addEvent(Events::s_pickallthing, [] { session<HookDataControl>().pickAll(); });
    doLoop(2000, [this] { autoSkill(); });
    doLoop(200, &FightControl::pickThing);
}

int FightControl::interval() const {
    constexpr int usual[] = {1000, 800, 1050, 1050}, more = 30;
    int32_t faction = std::clamp(myself().faction, 0, 3);
    const Value& times = table("fight_sundry")[10]["extra_2"];
    return static_cast<int>(times[faction].i(usual[faction]) * attTimeRatio_) + more;
}

bool FightControl::canAttTime(int more) const {
    return CacheTimer::time - std::max(avatar().attack.startedAt, grantedAt_) > interval() + more;
}

// What he has chosen is still to be cast.
void FightControl::setBaseID(int32_t id) {
    bool isPlain = !currSkill_ || currSkill_->id == BaseID;
    BaseID = id;
    if (isPlain) restBaseSkill();
}

bool FightControl::isBaseSkill(int32_t id) const {
    return myself().faction == 1 ? has(SkillConst::BaseAttack, id) : id == BaseID;
}

void FightControl::restBaseSkill() {
    if (BaseID) currSkill_ = session<SkillStore>().getSkillvo(BaseID);
}

void FightControl::funChange() {
    auto& store = session<SkillStore>();
    stophook();
    clearSkillpoint();
    stateId = 0;
    auto base = std::ranges::find_if(SkillConst::FunBasearr, [&](int32_t id) { return store.isLearned(id); });
    BaseID = base == std::end(SkillConst::FunBasearr) ? SkillConst::BASIC_SKILL : *base;
    restBaseSkill();
    SendEvent(Events::skill_info_sendjichu);
    SendEvent(Events::Hotkeyinit);
}

int32_t FightControl::canuseSkill(int32_t id) const {
    bool isShared = SkillConst::isHeJi(id);
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!isShared && (!skill || skill->lvl <= 0)) return notLearned;
    if (!isShared && skill->needmp > myself().mp) return noMana;
    return session<CoolManager>().isCool(isShared ? SkillConst::ZhenBaoSkill : id) ? cooling : usable;
}

void FightControl::setCurrSkill(int32_t id) {
    if (!ItemConst::isType(id, ItemConst::SKILL)) return;
    if (canuseSkill(id) != usable && myself().faction == 1) return restBaseSkill();
    if (currSkill_ && currSkill_->id == id) return;
    auto& store = session<SkillStore>();
    if (myself().faction == 1 && has(SkillConst::BaseAttack, id)) {
        BaseID = store.haveSkillMax(id);
        SendEvent(skillselect, id);
    }
    currSkill_ = store.getSkillvo(id);
    if (!currSkill_) Alert("没有技能" + std::to_string(id));
}

void FightControl::setAttackSkill(const SkillVO& skill) {
    if (pointSkillid_ == skill.id) return clearSkillpoint();  // also while it cools, or no tap would let him walk
    if (int32_t why = canuseSkill(skill.id); why != usable) return alertLanguage(why);
    bool isWarrior = myself().faction == 1;
    if (!isWarrior && skill.isclick()) {
        pointSkillid_ = skill.id;
        clickPoint_.reset();
        return SendEvent(Events::clearMobileSelectskill, pointSkillid_);
    }
    if (pointSkillid_) clearSkillpoint();
    Thing* chosen = session<FightConfig>().foe();
    bool isCharge = SkillConst::isSecretOrPlain(skill.id, SkillConst::ChongZhuang);
    if (isWarrior && chosen && !isCharge && !canAttack(chosen, skill.id)) return AlertCode(whyNot(*chosen));
    bool needsNobody = isCharge || has(SkillConst::BUFFAttack, skill.id);
    if (chosen || needsNobody || !session<HookDataControl>().attranmomAnim(skill.id)) useSkill(skill.id);
}

void FightControl::useSkill(int32_t id, How how) {
    if (myself().stalling || avatar().isDied()) return;
    if (avatar().stop) return AlertCode(held);
    isautoSkill_ = how != ByHand;
    session<HookDataControl>().clearAutoPick();
    if (has(SkillConst::BUFFAttack, id)) return userBuffSkill(id);
    bool isCharge = SkillConst::isSecretOrPlain(id, SkillConst::ChongZhuang) && !avatar().isMoving();
    if (isCharge && avatar().attack.isAttack()) {
        clearAtt();
        cancelAttack();
    }
    if (!isCharge) {
        if (isFighting()) return queue(id);
        if (session<CoolManager>().isCool(id)) return;
        SendEvent(Events::showpktishi);
        if (int32_t why = canuseSkill(id); why != usable) return alertLanguage(why);
    }
    setCurrSkill(id);
    readyAttacktarget(id, how == OnTarget);
}

void FightControl::userBuffSkill(int32_t id) {
    SkillUtil::startCool(id, 100);
    con.Send(useBuff, id);
}

void FightControl::clearAtt() {
    avatar().attack.clear();
    avatar().attack.startedAt = grantedAt_ = -1e9;
}

// It is cast when the blow has ended; the last one counts.
void FightControl::queue(int32_t id) {
    Target target;
    Animal* foe = session<FightConfig>().foe();
    if (clickPoint_) target = *clickPoint_;
    else if (foe && !SkillUtil::doesGood(id)) target = foe->key;
    next = {target, Player::ACTION_KILL, id};
}

void FightControl::attack() {
    if (!canAttTime() || isFighting()) return;
    auto& config = session<FightConfig>();
    Thing* target = config.getLockUser();
    if (target) restBaseSkill();
    else target = config.foe();
    if (!target) target = config.rival();
    if (User* by = config.getCanAttackUser(); !target && canAttack(by)) {
        restBaseSkill();
        target = by;
    }
    if (!target) {
        auto& hook = session<HookDataControl>();
        if (hook.attranmomAnim()) hook.startHook();
        else useSkill(BaseID);
        return;
    }
    if (!canAttack(target)) return tellWhyNot(*target);
    if (target->data().kind == AnKind::USER) choosePoison(*target);
    avatar().moveToObject(target->key, Player::ACTION_KILL);
}

// A Taoist poisons a player first.
void FightControl::choosePoison(const Thing& target) {
    constexpr int32_t poisoned = 14;
    if (myself().faction != 3 || session<StateMap>().hasState(target.key.id, poisoned)) return;
    for (int32_t skill : {SkillConst::QUNTISHIDU, SkillConst::SHIDU}) {
        int32_t id = session<SkillStore>().haveSkillMax(skill);
        if (session<HookDataControl>().isChosen(id) && canuseSkill(id) == usable) return setCurrSkill(id);
    }
}

Animal* FightControl::targetAnimal() const {
    auto* key = std::get_if<ThingKey>(&target_);
    return key ? dynamic_cast<Animal*>(session<ThingSprite>().getThing(*key)) : nullptr;
}

void FightControl::readyAttacktarget(int32_t id, bool isPreset) {
    constexpr int ahead = 6;
    if (!isPreset) target_ = getAttacktarget(id);
    if (std::holds_alternative<std::monostate>(target_)) {
        if (!has(SkillConst::FunBasearr, id)) return alertLanguage(Texts::noTarget);
        target_ = FightConfig::getLinePoint(avatar().pathPosition, ahead, avatar().Dir());
    }
    auto& hook = session<HookDataControl>();
    if (Animal* foe = targetAnimal(); hook.hooking && foe && !foe->anData().self) hook.target = foe->key.id;
    avatar().moveToObject(Target(target_), Player::ACTION_KILL);
}

int FightControl::getDistance() const {
    if (!currSkill_) return 1;
    int32_t id = currSkill_->id;
    bool isBurning = stateId == SkillConst::OfLIEHUO && !SkillConst::isHeJi(id) &&
                     !SkillConst::isSecretOrPlain(id, SkillConst::QinNaShou) &&
                     !SkillConst::isSecretOrPlain(id, SkillConst::KAITIAN);
    return isBurning ? 1 : currSkill_->attackDis;
}

// A thrust goes straight ahead.
bool FightControl::canHit(Cell from, Cell target) const {
    bool isThrust =
        currSkill_ && SkillConst::isSecretOrPlain(currSkill_->id, SkillConst::CISHA) && stateId != SkillConst::OfLIEHUO;
    return !isThrust || FightConfig::isLIne(from, target, MapUtil::getDirection(from, target));
}

void FightControl::sendAttack(Target target) {
    constexpr int32_t wakeItFirst = 180196;
    target_ = target;
    if (!isHook() && targetAnimal() && isAsleep(*targetAnimal())) alertLanguage(wakeItFirst);
    onAttackTimer();
}

// Until the last blow lets him strike again.
void FightControl::onAttackTimer() {
    if (avatar().isMoving() || std::holds_alternative<std::monostate>(target_) || isFighting()) return;
    Animal* foe = targetAnimal();
    bool isGone = foe ? foe->isDied() : std::holds_alternative<ThingKey>(target_);
    if (isGone) {
        cancelAttack();
        return avatar().setAction(AnConst::STAND);
    }
    if (canAttTime()) playerAttack();
    else doFrameOnce(1, &FightControl::onAttackTimer);
}

int32_t FightControl::markOf(int32_t skill) const {
    if (SkillConst::isSecretOrPlain(skill, SkillConst::QinNaShou) ||
        SkillConst::isSecretOrPlain(skill, SkillConst::KAITIAN))
        return SkillConst::Plain;
    if (stateId == SkillConst::OfZHURI || stateId == SkillConst::OfLIEHUO) return stateId;
    return myself().faction == 1 && SkillUtil::isCisha() ? SkillConst::Special : SkillConst::Plain;
}

// Where a finger has pointed. Who is there already, or steers by the stick, leaps ahead as far as he can.
Cell FightControl::placeToBlink() const {
    Cell own = avatar().pathPosition, finger = session<MapSprite>().mousePoint.value_or(own);
    int reach = currSkill_->attackDis;
    if (finger != own && MapUtil::canReach(own, finger, reach)) return finger;
    auto ahead = [&] { return FightConfig::getLinePoint(own, reach, avatar().Dir()); };
    while (reach && !session<MapData>().isWalk(ahead())) --reach;
    return ahead();
}

// Turns to the target, and finds who else is hit.
void FightControl::aim(ThingAttackVO& blow) {
    Player& player = avatar();
    Cell own = player.pathPosition;
    if (Animal* animal = targetAnimal()) {
        blow.targetPoint = animal->pathPosition;
        if (canAttack(animal, currSkill_->id, !SkillUtil::doesGood(currSkill_->id)))
            blow.targets.push_back(animal->key.id);
        else if (!isHook()) tellWhyNot(*animal);
        if (blow.targetPoint != own) player.CurrDir(MapUtil::getDirection(own, blow.targetPoint));
        if (currSkill_->isnear() && currSkill_->multi()) blow.targetPoint = own;
    } else if (auto* cell = std::get_if<Cell>(&target_)) {
        blow.targetPoint = *cell;
        if (!currSkill_->isnear() && *cell != own) player.CurrDir(MapUtil::getDirection(own, *cell));
    }
    if (SkillConst::isSecretOrPlain(currSkill_->id, SkillConst::SHUNYI)) blow.targetPoint = placeToBlink();
    session<FightConfig>().getCanattanimal(blow.targetPoint, *currSkill_, blow.targets, currSkill_->num);
}

void FightControl::playerAttack() {
    Player& player = avatar();
    if (!session<MapData>().sceneReady || player.isDied()) return cancelAttack();
    if (player.stop) return AlertCode(held);
    session<HookDataControl>().clearAutoPick();
    if (!currSkill_) return;
    auto blow = std::make_shared<ThingAttackVO>();
    aim(*blow);
    blow->skillId = currSkill_->id;
    blow->skillLvl = markOf(currSkill_->id);
    blow->attackId = player.key.id;
    blow->gongsha = blow->skillLvl == SkillConst::Special;
    blow->selfPostion = player.pathPosition;
    bool isAimed = aimedDir > 0 && SkillConst::isSecretOrPlain(blow->skillId, SkillConst::ChongZhuang);
    blow->dir = isAimed ? std::exchange(aimedDir, 0) : player.Dir();  // a key charges straight on
    player.cancelAllPath();
    send(Begins, *blow);
    session<FightPlay>().playAttack(blow);
    SkillUtil::startCool(blow->skillId);
    restBaseSkill();  // a chosen skill serves for one blow
}

void FightControl::send(Sent command, const ThingAttackVO& blow) {
    lastID_ = blow.skillId;
    AttackGo go{blow.skillId,
                static_cast<int8_t>(blow.skillLvl),
                placeOf(blow.targetPoint),
                placeOf(blow.selfPostion),
                static_cast<int8_t>(blow.dir),
                {}};
    go.targets.assign(blow.targets.begin(), blow.targets.end());
    // The next blow needn't wait for the answer.
    if (command == Begins) con.Post(beginBlow, go);
    else con.Post(landBlow, go);
}

void FightControl::onAttacking(ThingAttackVO& blow) {
    if (has(SkillConst::noSendarr, blow.skillId)) return;
    if (blow.isFire) blow.selfPostion = avatar().walkEnding();
    send(Hits, blow);
}

// Who fights by himself tries others first.
void FightControl::mayTryAgain(int32_t code, int32_t skill) const {
    if (code != cooling && !isHook()) session<CoolManager>().clearCool(skill);
}

// Who stands elsewhere is told where. The next blow waits as if this one had hit.
void FightControl::refusedAttack(int32_t code, const ScenePlace& place, int32_t skill) {
    constexpr int32_t standsElsewhere = -1010;
    if (code == standsElsewhere) session<PlayerControl>().putRight(place);
    cancelAttack();
    avatar().cancelAllPath();
    avatar().attack.clear();
    restBaseSkill();
    if (!SkillConst::isSecretOrPlain(skill, SkillConst::ChongZhuang)) avatar().setAction(AnConst::STAND);
}

void FightControl::buffCast(int32_t id) {
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill || skill->bufid.size() == 0) return;
    const Value& state = table("state")[skill->bufidState[0].i()];
    SendEvent(Events::player1attackbuf, 1, skill->bufid[0].i(), state.i("last"));
    SkillUtil::startCool(id, 50);
}

// It doesn't burn for ever.
void FightControl::showMark(int32_t on, int32_t id, std::optional<int32_t> seconds) {
    if (!on && id != stateId) return;
    stateId = on ? id : 0;
    if (on) doOnce((seconds.value_or(0) + 1) * 1000, [this] { stateId = 0; });
}

bool FightControl::isFighting() const { return avatar().attack.isAttack() || avatar().anData().isfly; }

void FightControl::cancelAttack() {
    session<Gathering>().id = 0;
    target_ = {};
    next.reset();
    clearTimer(&FightControl::onAttackTimer);
}

void FightControl::restState() {
    avatar().attack.clear();
    cancelAttack();
    restBaseSkill();
}

bool FightControl::exeSkillPoint(Cell place) {
    if (!pointSkillid_) return false;
    clickPoint_ = place;
    useSkill(pointSkillid_);
    return true;
}

void FightControl::clearSkillpoint() {
    pointSkillid_ = 0;
    clickPoint_.reset();
    SendEvent(Events::clearMobileSelectskill, 0);
}

static const Controller<FightControl> fights;
// Something may ask before he stands anywhere. Whoever is still being struck may stand there, or run.
static const Answer busy(isInFight, [] {
    return session<ThingSprite>().player() &&
           (fight().isHook() || fight().isFighting() || session<FightConfig>().isStruck());
});
