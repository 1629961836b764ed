#include "combat/attackRules.h"

#include "base/lists.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/SkillUtil.h"
#include "combat/StateMap.h"
#include "config/GlobalConfig.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "script/PackageRule.h"
#include "world/entities/Pet.h"
#include "world/entities/User.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/WarVar.h"

namespace {

// The fight modes (PK modes): whom the player can attack.
enum PkMode : int32_t {
    PK_PEACE,   // nobody
    PK_ALL,     // everybody
    PK_Team,    // everybody but his team
    PK_Family,  // everybody but his guild
    Pk_shane,   // criminals
    PK_fu,      // players of other servers
    PK_Camp     // the other camp of a battle
};
constexpr int32_t lastProtectedLevel = 55;  // up to this level players can't fight each other, except in battles
constexpr int32_t guildBoss = 906000001;
// Pets with ids between these two are protected by the server.
constexpr int64_t beforeProtectedPets = 40'000'000'000, afterProtectedPets = 50'000'000'000;

bool isInBattle();
bool isProtectedByLevel(const AnData& player) { return player.lvl <= lastProtectedLevel && !isInBattle(); }

// True if the present phase of a battle allows fighting; empty in scenes without such phases.
std::optional<bool> phaseAllowsFight() {
    switch (MapUtil::here()) {
        case MAP_ZHENGFENG: return BattlePhases::here().isWu;
        case MAP_DUOBAO: return BattlePhases::here().isMult;
        case MAP_RUQIN: return false;
        case MAP_BENZHEN:
        case MAP_KUAZHEN: return BattlePhases::here().isZhen;
        default: return {};
    }
}

// The guild boss can only be attacked during the war of the guilds.
bool isGuildBossAwake() {
    const Value& row = table("league_battle")[MAP_TOLVEK];
    Calendar now = GlobalConfig::getDate();
    int time = now.hours * 100 + now.minutes;
    return !row.isNull() && time >= row["war_begin"][0].i() && time < row["war_end"][0].i();
}

// Some bosses can only be attacked by players who have enough scrolls.
bool hasScrollsFor(const ThingData& boss) {
    return AnKind::xianmoCan(boss.cid, static_cast<int32_t>(MoneyUtil::bossScrolls()));
}

// True for the monsters that guard the player's own city in the battle of the dragon city (龙城).
bool guardsOwnCity(int32_t cid) {
    constexpr int32_t guards = 50091017;  // the last digit, which is missing here, is the number of the city
    return cid / 10 == guards && cid % 10 == myself().getLongChengIndex() - 1;
}

// True if the player can attack a monster or a cart. `targets` has the bits of SkillUtil::Target that the skill can
// hit.
bool canAttackMonster(const Animal& monster, int32_t targets) {
    const AnData& data = monster.anData();
    int32_t cid = data.cid;
    if (data.kind == AnKind::DART) {
        bool isOwnCart = static_cast<const DartData&>(data).ownerId == myself().id;
        if (isOwnCart || isProtectedByLevel(myself())) return false;
    }
    bool isOnOwnSide = guardsOwnCity(cid) || cid == session<FightControl>().shouweiBoss;
    if (isOnOwnSide) return false;
    if (MapUtil::here() == MAP_JIANGSHI || AnKind::isBoss3(cid) || isToBegin()) return false;
    if (cid == guildBoss && !isGuildBossAwake()) return false;
    if (auto isAllowed = phaseAllowsFight()) return *isAllowed;
    return hasScrollsFor(data) && targets & SkillUtil::tMonseter;
}

// True if a skill can be used on a pet. `targets` has the bits of SkillUtil::Target that the skill can hit: for
// example, healing skills hit the player's own pets.
bool canAttackPet(const Pet& pet, int32_t targets) {
    if (pet.isOwn()) return targets & SkillUtil::tSelfPet;
    bool isProtected = pet.key.id > beforeProtectedPets && pet.key.id < afterProtectedPets;
    bool isGodOfWar = pet.petData().PetType == PetData::Type_zhanshen;
    if (isProtected || isGodOfWar || MapUtil::here() == MAP_JIANGSHI) return false;
    const Thing* owner = pet.owner();
    bool isEnemyPet = !owner || getDPK(*owner);
    return targets & (isEnemyPet ? SkillUtil::tUserPetPk : SkillUtil::tUserPet);
}

// The record of another player, or of a pet's owner. Null for everything else.
const UsData* playerOf(const Thing& other) {
    if (other.data().kind == AnKind::USER) return &static_cast<const UsData&>(other.data());
    auto* pet = dynamic_cast<const Pet*>(&other);
    return pet && pet->owner() ? &pet->owner()->usData() : nullptr;
}

// The automatic fight spares players of the own team and guild, unless the player has selected one of them.
bool isSpared(const UsData& other) {
    return isOfHisOwn(other) && fight().isHook() && session<FightConfig>().selectID() != other.id;
}

// The fight mode that a battle imposes; empty where there is no battle.
std::optional<int32_t> modeOfBattle() {
    int32_t scene = MapUtil::here();
    switch (scene) {
        case Map_QUNMO:
        case MAP_RUQIN: return PK_PEACE;  // all players fight together against monsters
        case Map_1v1:
        case Map_Saiji:
        case MAP_ZHENGFENG:
        case MAP_DUOBAO:
        case MAP_BRAWL:
        case MAP_MOFANGBOSS:
        case Map_SangShi:
        case MAP_ZHADAN: return PK_ALL;  // each player fights against all others
        case Map_SangShi1:
        case MAP_PELMAR_WAR:
        case MAP_BENZHEN:
        case MAP_KUAZHEN: return PK_Camp;  // two camps fight against each other
        default: break;
    }
    if (MapUtil::isLongcheng()) return PK_Camp;
    if (scene >= MAP_SHALU_MIN && scene <= MAP_SHALU_MAX) return PK_ALL;
    return MapUtil::isMofang() ? std::optional<int32_t>(PK_PEACE) : std::nullopt;
}
// True in scenes where everybody has come to fight, so that even beginners can be attacked. The dragon city and the
// maze impose a fight mode, too, but players also go there for other reasons.
bool isInBattle() {
    constexpr std::array<int32_t, 2> castleScenes{MAP_TOLVEK_B, MAP_TOLVEK}, mixedScenes{MAP_LONGCHENG, MAP_MOFANGBOSS};
    if (has(castleScenes, MapUtil::here())) return true;
    return modeOfBattle() && !has(mixedScenes, MapUtil::here());
}
bool isOfOtherCamp(const UsData& other) {
    if (MapUtil::isLongcheng()) return other.getLongChengIndex() != myself().getLongChengIndex();
    return !session<WarVar>().inMyCamp(other.id);
}

// True if the fight mode allows to attack the other player.
bool isEnemy(const UsData& other) {
    constexpr int32_t outlaw = 28;  // a state
    const PlayerData& own = myself();
    int32_t mode = MapUtil::here() == MAP_TOLVEK ? PK_Family : imposedMode().value_or(own.fightState);
    switch (mode) {
        case PK_ALL: return true;
        case PK_Team: return !session<TeamDataManager>().contains(other.id);
        case PK_Family: return !own.familyId || other.familyId != own.familyId;
        case Pk_shane: return other.crime > 0 || session<StateMap>().hasState(other.id, outlaw);
        case PK_fu: return other.worldLevel != own.worldLevel;
        case PK_Camp: return isOfOtherCamp(other);
        default: return false;
    }
}

// True if the player or the other one stands in a safe zone.
bool isSafe(const Thing& other) {
    return MapUtil::issafety(session<MapData>().currPoint) || MapUtil::issafety(other.pathPosition);
}

// A downloaded script can decide whether the player can attack: with 1 it allows the attack, with 0 it leaves the
// decision to the game, and any other number forbids the attack.
const PackageRule mayStrike("AnimalScript", "canAttack");

const Offer<PK_PEACE, PK_ALL, PK_Team, PK_Family, Pk_shane, PK_fu> modes("PkUtil");
const OfferAs isFightMode("PkUtil.Canattack", [](const Thing* other) {
    const UsData* user = other ? playerOf(*other) : nullptr;
    return user && isEnemy(*user);
});

}  // namespace

std::optional<int32_t> imposedMode() {
    if (auto mode = modeOfBattle()) return mode;
    int32_t mode = MapUtil::getScene().i("attack_type");
    return mode ? std::optional(mode) : std::nullopt;
}

// True if the player can attack the target with this skill, or with his basic attack if it is 0. With `safety` the
// answer is false in safe zones.
bool canAttack(const Thing* target, int32_t skill, bool safety) {
    ScriptValue decision = mayStrike(target, skill, safety, false);
    if (decision.truthy()) return decision.number() == 1;
    auto* animal = dynamic_cast<const Animal*>(target);
    if (!animal || animal->isDied()) return false;
    int32_t targets = SkillUtil::getType(skill ? skill : session<FightControl>().BaseID);
    switch (animal->data().kind) {
        case AnKind::PLAYER: return targets & SkillUtil::tSelf;
        case AnKind::MONSTER:
        case AnKind::DART: return canAttackMonster(*animal, targets);
        case AnKind::PET:
            if (safety && isSafe(*animal)) return false;
            return canAttackPet(static_cast<const Pet&>(*animal), targets);
        case AnKind::USER:
            if (safety && isSafe(*animal)) return false;
            if (isProtectedByLevel(myself()) || isProtectedByLevel(animal->anData())) return false;
            return targets & (getDPK(*animal) ? SkillUtil::tUserPk : SkillUtil::tUser);
        default: return false;
    }
}

bool isOfHisOwn(const UsData& other) {
    bool isOfGuild = other.familyId && other.familyId == myself().familyId;
    return isOfGuild || session<TeamDataManager>().contains(other.id);
}

bool isAsleep(const Thing& boss) {
    constexpr int32_t asleep = 34;  // a state
    return session<StateMap>().hasState(boss.key.id, asleep) && !BattlePhases::here().fubenJihuo;
}

int32_t whyNot(const Thing& target) {
    constexpr int32_t cannotAttack = 215299, isAlly = 101851, tooFewScrolls = -1370;
    if (!hasScrollsFor(target.data())) return tooFewScrolls;
    const UsData* user = playerOf(target);
    bool sparesGuilds = MapUtil::isBaseScene() && myself().fightState == PK_Family;
    return user && sparesGuilds && Sides::isLeague(user->familyId) ? isAlly : cannotAttack;
}

// True if the player can fight this other player now. For a pet its owner counts.
bool getDPK(const Thing& other) {
    const UsData* user = playerOf(other);
    if (!user) return false;
    const PlayerData& own = myself();
    int32_t scene = MapUtil::here();
    if (scene == Map_1v1 || scene == Map_Saiji) return BattlePhases::here().pkstate;
    bool mayFightNow = phaseAllowsFight().value_or(true);
    if (!mayFightNow || isSpared(*user)) return false;
    if (modeOfBattle()) return isEnemy(*user);
    bool isAllied = own.fightState == PK_Family && own.familyId && Sides::isLeague(user->familyId);
    if (isAllied) return false;
    bool isAtWar = own.fightState != PK_PEACE && Sides::isAttack(user->familyId);
    if (isAtWar) return true;
    return !isSafe(other) && isEnemy(*user);
}
