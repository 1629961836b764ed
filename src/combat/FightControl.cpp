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

// When the server refuses these commands, FightControl itself decides whether the player is told.
const Refusal blows(Silent, {beginBlow, landBlow, useBuff});

// Error codes of the server, which are also the ids of the texts that explain them.
constexpr int32_t notLearned = -1351, noMana = -1310, cooling = -1354, cannotMove = -1373;

const ScriptEvent<int32_t> skillselect("skillselect");
Place placeOf(Cell cell) { return {static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)}; }

// A downloaded script can tell the player why he can't attack somebody. Then it returns true, and the game itself shows
// no text.
const PackageRule scriptTellsWhy("AnimalScript", "isTongMengAtt");

// Tells the player why he can't attack the target. The reason may be his fight mode (PK mode), so the button for it is
// shown, too. Before a duel begins no text is shown, because both players know that they have to wait.
void tellWhyNot(const Thing& target) {
    if (scriptTellsWhy(&target, 0, false, true).truthy()) return;
    SendEvent(Events::showpktishi);
    if (MapUtil::here() != Map_1v1) alertLanguage(whyNot(target));
}

const Answer fights(Fight::find, []() -> Fight* { return &session<FightControl>(); });

}  // namespace

// Connects the server's answers with their functions. For each blow the client sends two commands: `beginBlow` when the
// role begins to strike, and `landBlow` when the blow hits.
FightControl::FightControl() {
    reply(beginBlow, [this](const Asked<AttackGo>& blow) {
        grantedAt_ = CacheTimer::time;  // the server measures the pause from here, and refuses a blow that is too early
        SkillUtil::startCool(blow->skillId);
    });
    refused(beginBlow, [this](int32_t code, const ScenePlace& place, const Asked<AttackGo>& blow) {
        if (!SkillConst::isHeJi(blow->skillId)) AlertCode(code);
        mayTryAgain(code, blow->skillId);
        refusedAttack(code, place, blow->skillId);
    });
    // The server sends the id of the monster that the blow has killed, or 0.
    reply(landBlow, [](int64_t killed) {
        const Thing* monster = ThingUtil::getThingById(killed);
        bool leavesCorpse = monster && table("robot")[monster->data().cid].b("isdead");
        if (monster && !leavesCorpse) session<ThingSprite>().delAnimal(monster->key.id);
    });
    refused(landBlow, [this](int32_t code, const ScenePlace& place, const Asked<AttackGo>& blow) {
        refusedAttack(code, place, blow->skillId);
    });
    reply(useBuff, *this, &FightControl::buffCast);
    refused(useBuff, [this](int32_t code, Asked<int32_t> id) { mayTryAgain(code, id); });
    // When the player whom the selection is locked to comes into view again, he is selected again.
    reply(userCame, [this](const UserEnters& user) {
        if (user.id != session<FightConfig>().lastUserID) return;
        doFrameOnce(1, [] { session<FightConfig>().selectID(session<FightConfig>().lastUserID); });
    });
    addEvent(Events::player1attackbuf, &FightControl::showMark);  // a buff on the blade has begun or ended
    addEvent(Events::upPlayerfun, &FightControl::funChange);      // the player has changed his class
    addEvent(Events::s_pickallthing, [] { session<HookDataControl>().pickAll(); });
    doLoop(2000, [this] { autoSkill(); });  // uses skills that the class repeats, such as a shield
    doLoop(200, &FightControl::pickThing);  // picks up what lies under the role's feet
}

int FightControl::interval() const {
    constexpr int defaults[] = {1000, 800, 1050, 1050}, margin = 30;  // milliseconds, by class
    constexpr int64_t intervalsRow = 10;
    int32_t faction = std::clamp(myself().faction, 0, 3);
    const Value& intervals = table("fight_sundry")[intervalsRow]["extra_2"];
    return static_cast<int>(intervals[faction].i(defaults[faction]) * attTimeRatio_) + margin;
}

bool FightControl::canAttTime(int more) const {
    return CacheTimer::time - std::max(avatar().attack.startedAt, grantedAt_) > interval() + more;
}

// Changes the basic attack. If the player has selected another skill for the next blow, that skill stays selected.
void FightControl::setBaseID(int32_t id) {
    bool isBasicSelected = !currSkill_ || currSkill_->id == BaseID;
    BaseID = id;
    if (isBasicSelected) restBaseSkill();
}

bool FightControl::isBaseSkill(int32_t id) const {
    return myself().faction == SkillUtil::Warrior ? has(SkillConst::BaseAttack, id) : id == BaseID;
}

void FightControl::restBaseSkill() {
    if (BaseID) currSkill_ = session<SkillStore>().getSkillvo(BaseID);
}

// The player has changed his class: everything that belongs to the old one ends, and the basic attack of the new class
// is selected.
void FightControl::funChange() {
    auto& store = session<SkillStore>();
    stophook();
    clearSkillpoint();
    stateId = 0;
    auto base = std::ranges::find_if(SkillConst::FunBasearr, [&](int32_t id) { return store.isLearned(id); });
    BaseID = base == std::end(SkillConst::FunBasearr) ? SkillConst::BASIC_SKILL : *base;
    restBaseSkill();
    SendEvent(Events::skill_info_sendjichu);  // asks the server for the skills of the new class
    SendEvent(Events::Hotkeyinit);            // the skill bar has other skills now
}

// Returns `usable`, or the id of the text that says why the skill can't be used. Combined skills of player and hero
// need no mana, and they all cool down together.
int32_t FightControl::canuseSkill(int32_t id) const {
    bool isCombined = SkillConst::isHeJi(id);
    if (!isCombined) {
        auto skill = session<SkillStore>().getSkillvo(id);
        if (!skill || skill->lvl <= 0) return notLearned;
        if (skill->needmp > myself().mp) return noMana;
    }
    int32_t cooldownId = isCombined ? SkillConst::ZhenBaoSkill : id;
    return session<CoolManager>().isCool(cooldownId) ? cooling : usable;
}

// Selects the skill of the next blow. A warrior who can't use it gets his basic attack instead.
void FightControl::setCurrSkill(int32_t id) {
    if (!ItemConst::isType(id, ItemConst::SKILL)) return;
    bool isWarrior = myself().faction == SkillUtil::Warrior;
    if (isWarrior && canuseSkill(id) != usable) return restBaseSkill();
    if (currSkill_ && currSkill_->id == id) return;
    auto& store = session<SkillStore>();
    if (isWarrior && has(SkillConst::BaseAttack, id)) {
        BaseID = store.haveSkillMax(id);
        SendEvent(skillselect, id);
    }
    currSkill_ = store.getSkillvo(id);
    if (!currSkill_) Alert("没有技能" + std::to_string(id));
}

// The player has tapped a skill on the bar. It is used at once, unless he must tap a place on the ground first.
void FightControl::setAttackSkill(const SkillVO& skill) {
    // A second tap cancels a skill that waits for a place, even if the skill can't be used now.
    if (skillForPlace_ == skill.id) return clearSkillpoint();
    if (int32_t why = canuseSkill(skill.id); why != usable) return alertLanguage(why);
    bool needsPlace = myself().faction != SkillUtil::Warrior && skill.isclick();
    if (needsPlace) {
        skillForPlace_ = skill.id;
        tappedCell_.reset();
        return SendEvent(Events::clearMobileSelectskill, skillForPlace_);
    }
    if (skillForPlace_) clearSkillpoint();
    useOnBestTarget(skill.id);
}

// Uses a skill on the selected target. If there is none, the role walks to the best target in view. Without any target
// the skill is used where the role stands.
void FightControl::useOnBestTarget(int32_t skill) {
    bool isCharge = SkillConst::isSecretOrPlain(skill, SkillConst::ChongZhuang);
    bool needsNoTarget = isCharge || has(SkillConst::BUFFAttack, skill);
    if (Thing* target = session<FightConfig>().foe()) {
        bool mustBeAllowed = myself().faction == SkillUtil::Warrior && !isCharge;
        if (mustBeAllowed && !canAttack(target, skill)) return AlertCode(whyNot(*target));
        return useSkill(skill);
    }
    bool walksToTarget = !needsNoTarget && session<HookDataControl>().attranmomAnim(skill);
    if (!walksToTarget) useSkill(skill);
}

// Lets the role use a skill. During a blow the skill is kept until the blow has ended. Only a warrior's charge
// interrupts the blow.
void FightControl::useSkill(int32_t id, How how) {
    if (myself().stalling || avatar().isDied()) return;
    if (avatar().stop) return AlertCode(cannotMove);  // turned to stone or frozen
    isOrderedByHand_ = how == ByHand;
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
        SendEvent(Events::showpktishi);  // an arrow points to the fight mode if it forbids the attack
        if (int32_t why = canuseSkill(id); why != usable) return alertLanguage(why);
    }
    setCurrSkill(id);
    readyAttacktarget(id, how == OnTarget);
}

void FightControl::userBuffSkill(int32_t id) {
    constexpr int margin = 100;  // milliseconds
    SkillUtil::startCool(id, margin);
    con.Send(useBuff, id);
}

void FightControl::clearAtt() {
    avatar().attack.clear();
    avatar().attack.startedAt = grantedAt_ = -1e9;
}

// Keeps a skill until the present blow has ended. It replaces a skill that was kept before.
void FightControl::queue(int32_t id) {
    Target target;
    Animal* foe = session<FightConfig>().foe();
    if (tappedCell_) target = *tappedCell_;
    else if (foe && !SkillUtil::doesGood(id)) target = foe->key;
    next = {target, Player::ACTION_KILL, id};
}

// Returns the target of the attack button, or null. The first of these counts: the player whom the selection is locked
// to, the selected target, the opponent in a duel, the player who has attacked last. Against the first and the last of
// them the basic attack is selected.
Thing* FightControl::chooseButtonTarget() {
    auto& config = session<FightConfig>();
    if (User* locked = config.getLockUser()) {
        restBaseSkill();
        return locked;
    }
    if (Animal* foe = config.foe()) return foe;
    if (User* opponent = config.rival()) return opponent;
    User* attacker = config.getCanAttackUser();
    if (!canAttack(attacker)) return nullptr;
    restBaseSkill();
    return attacker;
}

// The player has tapped the attack button. If he has no target, the role attacks the best one in view and the automatic
// fight begins. Without anybody in view the role strikes at the
// ground ahead.
void FightControl::attack() {
    if (!canAttTime() || isFighting()) return;
    Thing* target = chooseButtonTarget();
    if (!target) {
        auto& hook = session<HookDataControl>();
        bool hasFoundTarget = hook.attranmomAnim();
        if (hasFoundTarget) hook.startHook();
        else useSkill(BaseID);
        return;
    }
    if (!canAttack(target)) return tellWhyNot(*target);
    if (target->data().kind == AnKind::USER) choosePoison(*target);
    avatar().moveToObject(target->key, Player::ACTION_KILL);
}

// A Taoist begins a fight against another player with a poison skill, if he has allowed its automatic use.
void FightControl::choosePoison(const Thing& target) {
    constexpr int32_t poisoned = 14;  // a state
    if (myself().faction != SkillUtil::Taoist) return;
    if (session<StateMap>().hasState(target.key.id, poisoned)) return;
    for (int32_t skill : {SkillConst::QUNTISHIDU, SkillConst::SHIDU}) {
        int32_t id = session<SkillStore>().haveSkillMax(skill);
        bool isAllowed = session<HookDataControl>().isChosen(id);
        if (isAllowed && canuseSkill(id) == usable) return setCurrSkill(id);
    }
}

Animal* FightControl::targetAnimal() const {
    auto* key = std::get_if<ThingKey>(&target_);
    return key ? dynamic_cast<Animal*>(session<ThingSprite>().getThing(*key)) : nullptr;
}

// Chooses the target of a skill, unless `keepsTarget` is set, and lets the role walk up to it. A basic attack without a
// target is aimed at the ground ahead.
void FightControl::readyAttacktarget(int32_t id, bool keepsTarget) {
    constexpr int cellsAhead = 6;
    if (!keepsTarget) target_ = getAttacktarget(id);
    bool hasTarget = !std::holds_alternative<std::monostate>(target_);
    if (!hasTarget) {
        bool isBasicAttack = has(SkillConst::FunBasearr, id);
        if (!isBasicAttack) return alertLanguage(Texts::noTarget);
        target_ = FightConfig::getLinePoint(avatar().pathPosition, cellsAhead, avatar().Dir());
    }
    auto& hook = session<HookDataControl>();
    Animal* foe = targetAnimal();
    bool isOther = foe && !foe->anData().self;
    if (hook.hooking && isOther) hook.target = foe->key.id;  // the automatic fight goes on with this target
    avatar().moveToObject(Target(target_), Player::ACTION_KILL);
}

// Returns from how many cells away the selected skill can be used. A warrior whose blade burns must stand beside his
// target, except for the few skills that don't use the fire.
int FightControl::getDistance() const {
    if (!currSkill_) return 1;
    int32_t id = currSkill_->id;
    bool usesFire = !SkillConst::isHeJi(id) && !SkillConst::isSecretOrPlain(id, SkillConst::QinNaShou) &&
                    !SkillConst::isSecretOrPlain(id, SkillConst::KAITIAN);
    bool isBurning = stateId == SkillConst::OfLIEHUO;
    return isBurning && usesFire ? 1 : currSkill_->attackDis;
}

// The thrust (刺杀) only hits in a straight line. All other skills hit wherever their distance reaches.
bool FightControl::canHit(Cell from, Cell target) const {
    bool isThrust = currSkill_ && SkillConst::isSecretOrPlain(currSkill_->id, SkillConst::CISHA);
    bool isBurning = stateId == SkillConst::OfLIEHUO;
    if (!isThrust || isBurning) return true;
    return FightConfig::isLIne(from, target, MapUtil::getDirection(from, target));
}

void FightControl::sendAttack(Target target) {
    constexpr int32_t wakeItFirst = 180196;  // text: the boss is asleep
    target_ = target;
    Animal* foe = targetAnimal();
    if (!isHook() && foe && isAsleep(*foe)) alertLanguage(wakeItFirst);
    onAttackTimer();
}

// Sends the blow as soon as the pause after the last one is over, and calls itself in each frame until then.
void FightControl::onAttackTimer() {
    bool hasTarget = !std::holds_alternative<std::monostate>(target_);
    if (!hasTarget || avatar().isMoving() || isFighting()) return;
    Animal* foe = targetAnimal();
    bool isGone = foe ? foe->isDied() : std::holds_alternative<ThingKey>(target_);
    if (isGone) {
        cancelAttack();
        return avatar().setAction(AnConst::STAND);
    }
    if (canAttTime()) playerAttack();
    else doFrameOnce(1, &FightControl::onAttackTimer);
}

// The number by which the server knows a special blow: see SkillConst::Mark.
int32_t FightControl::markOf(int32_t skill) const {
    if (SkillConst::isSecretOrPlain(skill, SkillConst::QinNaShou) ||
        SkillConst::isSecretOrPlain(skill, SkillConst::KAITIAN))
        return SkillConst::Plain;
    if (stateId == SkillConst::OfZHURI || stateId == SkillConst::OfLIEHUO) return stateId;
    bool isSpecial = myself().faction == SkillUtil::Warrior && SkillUtil::isCisha();
    return isSpecial ? SkillConst::Special : SkillConst::Plain;
}

// The cell to which the role jumps: where the player has tapped, if the skill reaches it. Otherwise the role jumps
// straight ahead, as far as the ground can be walked on.
Cell FightControl::placeToBlink() const {
    Cell own = avatar().pathPosition;
    Cell tapped = session<MapSprite>().mousePoint.value_or(own);
    int distance = currSkill_->attackDis;
    if (tapped != own && MapUtil::canReach(own, tapped, distance)) return tapped;
    auto ahead = [&] { return FightConfig::getLinePoint(own, distance, avatar().Dir()); };
    while (distance && !session<MapData>().isWalk(ahead())) --distance;
    return ahead();
}

// Turns the role to its target, and fills in the blow's centre and everybody whom it hits.
void FightControl::aim(ThingAttackVO& blow) {
    Player& player = avatar();
    Cell own = player.pathPosition;
    if (Animal* animal = targetAnimal()) {
        blow.targetPoint = animal->pathPosition;
        bool isHarmful = !SkillUtil::doesGood(currSkill_->id);  // such skills aren't allowed in safe zones
        if (canAttack(animal, currSkill_->id, isHarmful)) blow.targets.push_back(animal->key.id);
        else if (!isHook()) tellWhyNot(*animal);
        if (blow.targetPoint != own) player.CurrDir(MapUtil::getDirection(own, blow.targetPoint));
        bool hitsAroundRole = currSkill_->isnear() && currSkill_->multi();
        if (hitsAroundRole) blow.targetPoint = own;
    } else if (auto* cell = std::get_if<Cell>(&target_)) {
        blow.targetPoint = *cell;
        if (!currSkill_->isnear() && *cell != own) player.CurrDir(MapUtil::getDirection(own, *cell));
    }
    bool isJump = SkillConst::isSecretOrPlain(currSkill_->id, SkillConst::SHUNYI);
    if (isJump) blow.targetPoint = placeToBlink();
    session<FightConfig>().getCanattanimal(blow.targetPoint, *currSkill_, blow.targets, currSkill_->num);
}

// Describes a blow with the selected skill: whom it hits, and from where and in which direction the role strikes.
std::shared_ptr<ThingAttackVO> FightControl::makeBlow() {
    Player& player = avatar();
    auto blow = std::make_shared<ThingAttackVO>();
    aim(*blow);
    blow->skillId = currSkill_->id;
    blow->skillLvl = markOf(currSkill_->id);
    blow->attackId = player.key.id;
    blow->gongsha = blow->skillLvl == SkillConst::Special;
    blow->selfPostion = player.pathPosition;
    blow->dir = player.Dir();
    bool isAimedCharge = aimedDir > 0 && SkillConst::isSecretOrPlain(blow->skillId, SkillConst::ChongZhuang);
    if (isAimedCharge) {
        blow->dir = aimedDir;
        aimedDir = 0;  // the player aims each charge anew
    }
    return blow;
}

// Begins a blow with the selected skill: tells the server, and shows the blow in the scene.
void FightControl::playerAttack() {
    Player& player = avatar();
    if (!session<MapData>().sceneReady || player.isDied()) return cancelAttack();
    if (player.stop) return AlertCode(cannotMove);
    session<HookDataControl>().clearAutoPick();
    if (!currSkill_) return;
    auto blow = makeBlow();
    player.cancelAllPath();
    send(Begins, *blow);
    session<FightPlay>().playAttack(blow);
    SkillUtil::startCool(blow->skillId);
    restBaseSkill();  // a selected skill is used for one blow only
}

// Tells the server that a blow begins, or that it hits now.
void FightControl::send(Sent command, const ThingAttackVO& blow) {
    lastSentSkill_ = blow.skillId;
    AttackGo go{blow.skillId,
                static_cast<int8_t>(blow.skillLvl),
                placeOf(blow.targetPoint),
                placeOf(blow.selfPostion),
                static_cast<int8_t>(blow.dir),
                {}};
    go.targets.assign(blow.targets.begin(), blow.targets.end());
    // Post() doesn't wait for the answer, so that the next blow can be sent before it has come.
    if (command == Begins) con.Post(beginBlow, go);
    else con.Post(landBlow, go);
}

void FightControl::onAttacking(ThingAttackVO& blow) {
    if (has(SkillConst::noSendarr, blow.skillId)) return;
    if (blow.isFire) blow.selfPostion = avatar().walkEnding();
    send(Hits, blow);
}

// The server has refused a skill. Its cooldown is removed, so that the player can use it again at once. During the
// automatic fight the cooldown stays, because other skills are used meanwhile.
void FightControl::mayTryAgain(int32_t code, int32_t skill) const {
    if (code != cooling && !isHook()) session<CoolManager>().clearCool(skill);
}

// The server has refused a blow. If the role stands on another cell than the client believes, it is moved there.
void FightControl::refusedAttack(int32_t code, const ScenePlace& place, int32_t skill) {
    constexpr int32_t wrongPlace = -1010;
    if (code == wrongPlace) session<PlayerControl>().putRight(place);
    cancelAttack();
    avatar().cancelAllPath();
    avatar().attack.clear();
    restBaseSkill();
    if (!SkillConst::isSecretOrPlain(skill, SkillConst::ChongZhuang)) avatar().setAction(AnConst::STAND);
}

// The server has accepted a skill that only gives a buff. Some of them charge a warrior's blade for a while.
void FightControl::buffCast(int32_t id) {
    constexpr int margin = 50, begins = 1;
    auto skill = session<SkillStore>().getSkillvo(id);
    if (!skill || skill->bufid.size() == 0) return;
    const Value& state = table("state")[skill->bufidState[0].i()];
    SendEvent(Events::player1attackbuf, begins, skill->bufid[0].i(), state.i("last"));
    SkillUtil::startCool(id, margin);
}

// The buff `id` on a warrior's blade has begun, or has ended if `on` is 0. If the server doesn't tell the end, the
// client removes the buff one second after its time.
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
    if (!skillForPlace_) return false;
    tappedCell_ = place;
    useSkill(skillForPlace_);
    return true;
}

void FightControl::clearSkillpoint() {
    skillForPlace_ = 0;
    tappedCell_.reset();
    SendEvent(Events::clearMobileSelectskill, 0);
}

static const Controller<FightControl> fights;
// The role counts as fighting while it attacks, while it fights automatically, and for a moment after it was hit.
// Before the first scene there is no role yet.
static const Answer busy(isInFight, [] {
    if (!session<ThingSprite>().player()) return false;
    return fight().isHook() || fight().isFighting() || session<FightConfig>().isStruck();
});
