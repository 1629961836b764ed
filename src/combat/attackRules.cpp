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

enum PkMode : int32_t { PK_PEACE, PK_ALL, PK_Team, PK_Family, Pk_shane, PK_fu, PK_Camp };
constexpr int32_t youngest = 55;  // up to this level nobody fights other players, unless he has joined a battle
constexpr int32_t guildBoss = 906000001;
constexpr int64_t beforeShielded = 40'000'000'000, behindShielded = 50'000'000'000;  // pets that the server protects

bool isInBattle();
bool isYoung(const AnData& who) { return who.lvl <= youngest && !isInBattle(); }

// Whether the phase of a battle lets one fight; nothing where there is no battle.
std::optional<bool> phase() {
    switch (MapUtil::here()) {
        case MAP_ZHENGFENG: return BattlePhases::here().isWu;
        case MAP_DUOBAO: return BattlePhases::here().isMult;
        case MAP_RUQIN: return false;
        case MAP_BENZHEN:
        case MAP_KUAZHEN: return BattlePhases::here().isZhen;
        default: return {};
    }
}

bool isGuildBossAwake() {
    const Value& row = table("league_battle")[MAP_TOLVEK];
    Calendar now = GlobalConfig::getDate();
    int time = now.hours * 100 + now.minutes;
    return !row.isNull() && time >= row["war_begin"][0].i() && time < row["war_end"][0].i();
}

bool hasScrollsFor(const ThingData& boss) {
    return AnKind::xianmoCan(boss.cid, static_cast<int32_t>(MoneyUtil::bossScrolls()));
}

bool canAttackMonster(const Animal& monster, int32_t mask) {
    constexpr int32_t ofCity = 50091017;
    const AnData& data = monster.anData();
    int32_t cid = data.cid;
    if (data.kind == AnKind::DART && (isYoung(myself()) || static_cast<const DartData&>(data).ownerId == myself().id))
        return false;
    if (cid / 10 == ofCity && cid % 10 == myself().getLongChengIndex() - 1) return false;
    if (MapUtil::here() == MAP_JIANGSHI || AnKind::isBoss3(data.cid) || isToBegin()) return false;
    if (cid == session<FightControl>().shouweiBoss) return false;
    if (cid == guildBoss && !isGuildBossAwake()) return false;
    if (auto isOpen = phase()) return *isOpen;
    return hasScrollsFor(data) && mask & SkillUtil::tMonseter;
}

bool canAttackPet(const Pet& pet, int32_t mask) {
    if (pet.isOwn()) return mask & SkillUtil::tSelfPet;
    if (pet.key.id > beforeShielded && pet.key.id < behindShielded) return false;
    if (pet.petData().PetType == PetData::Type_zhanshen || MapUtil::here() == MAP_JIANGSHI) return false;
    const Thing* owner = pet.owner();
    return mask & (!owner || getDPK(*owner) ? SkillUtil::tUserPetPk : SkillUtil::tUserPet);
}

const UsData* playerOf(const Thing& other) {
    if (other.data().kind == AnKind::USER) return &static_cast<const UsData&>(other.data());
    auto* pet = dynamic_cast<const Pet*>(&other);
    return pet && pet->owner() ? &pet->owner()->usData() : nullptr;
}

// While he fights by himself he spares his own people, unless one of them is whom he has chosen.
bool isSpared(const UsData& other) {
    return isOfHisOwn(other) && fight().isHook() && session<FightConfig>().selectID() != other.id;
}

// What holds in a battle, whatever the player has chosen on his portrait.
std::optional<int32_t> modeOfBattle() {
    int32_t scene = MapUtil::here();
    switch (scene) {
        case Map_QUNMO:
        case MAP_RUQIN: return PK_PEACE;
        case Map_1v1:
        case Map_Saiji:
        case MAP_ZHENGFENG:
        case MAP_DUOBAO:
        case MAP_BRAWL:
        case MAP_MOFANGBOSS:
        case Map_SangShi:
        case MAP_ZHADAN: return PK_ALL;
        case Map_SangShi1:
        case MAP_PELMAR_WAR:
        case MAP_BENZHEN:
        case MAP_KUAZHEN: return PK_Camp;
        default: break;
    }
    if (MapUtil::isLongcheng()) return PK_Camp;
    if (scene >= MAP_SHALU_MIN && scene <= MAP_SHALU_MAX) return PK_ALL;
    return MapUtil::isMofang() ? std::optional<int32_t>(PK_PEACE) : std::nullopt;
}
// In the dragon city and in the maze players fight each other, too, but not all have come for that.
bool isInBattle() {
    constexpr std::array<int32_t, 2> ofCastle{MAP_TOLVEK_B, MAP_TOLVEK}, ofAll{MAP_LONGCHENG, MAP_MOFANGBOSS};
    return has(ofCastle, MapUtil::here()) || (modeOfBattle() && !has(ofAll, MapUtil::here()));
}
bool isOfOtherCamp(const UsData& other) {
    if (MapUtil::isLongcheng()) return other.getLongChengIndex() != myself().getLongChengIndex();
    return !session<WarVar>().inMyCamp(other.id);
}

// By what holds here, or else by what the player has chosen.
bool isEnemy(const UsData& other) {
    constexpr int32_t outlaw = 28;
    const PlayerData& own = myself();
    switch (MapUtil::here() == MAP_TOLVEK ? PK_Family : imposedMode().value_or(own.fightState)) {
        case PK_ALL: return true;
        case PK_Team: return !session<TeamDataManager>().contains(other.id);
        case PK_Family: return !own.familyId || other.familyId != own.familyId;
        case Pk_shane: return other.crime > 0 || session<StateMap>().hasState(other.id, outlaw);
        case PK_fu: return other.worldLevel != own.worldLevel;
        case PK_Camp: return isOfOtherCamp(other);
        default: return false;
    }
}

bool isSafe(const Thing& other) {
    return MapUtil::issafety(session<MapData>().currPoint) || MapUtil::issafety(other.pathPosition);
}

const PackageRule mayStrike("AnimalScript", "canAttack");  // 1 when one may, 0 when it leaves that to the game

const Offer<PK_PEACE, PK_ALL, PK_Team, PK_Family, Pk_shane, PK_fu> modes("PkUtil");
const OfferAs isMeant("PkUtil.Canattack", [](const Thing* other) {
    const UsData* user = other ? playerOf(*other) : nullptr;
    return user && isEnemy(*user);
});

}  // namespace

std::optional<int32_t> imposedMode() {
    if (auto mode = modeOfBattle()) return mode;
    int32_t mode = MapUtil::getScene().i("attack_type");
    return mode ? std::optional(mode) : std::nullopt;
}

bool canAttack(const Thing* target, int32_t skill, bool safety) {
    if (ScriptValue says = mayStrike(target, skill, safety, false); says.truthy()) return says.number() == 1;
    auto* animal = dynamic_cast<const Animal*>(target);
    if (!animal || animal->isDied()) return false;
    int32_t mask = SkillUtil::getType(skill ? skill : session<FightControl>().BaseID);
    switch (animal->data().kind) {
        case AnKind::PLAYER: return mask & SkillUtil::tSelf;
        case AnKind::MONSTER:
        case AnKind::DART: return canAttackMonster(*animal, mask);
        case AnKind::PET: return !(safety && isSafe(*animal)) && canAttackPet(static_cast<const Pet&>(*animal), mask);
        case AnKind::USER:
            if ((safety && isSafe(*animal)) || isYoung(myself()) || isYoung(animal->anData())) return false;
            return mask & (getDPK(*animal) ? SkillUtil::tUserPk : SkillUtil::tUser);
        default: return false;
    }
}

bool isOfHisOwn(const UsData& other) {
    return session<TeamDataManager>().contains(other.id) || (other.familyId && other.familyId == myself().familyId);
}

bool isAsleep(const Thing& boss) {
    constexpr int32_t asleep = 34;
    return session<StateMap>().hasState(boss.key.id, asleep) && !BattlePhases::here().fubenJihuo;
}

int32_t whyNot(const Thing& target) {
    constexpr int32_t notThis = 215299, allyText = 101851, tooFewScrolls = -1370;
    if (!hasScrollsFor(target.data())) return tooFewScrolls;
    const UsData* user = playerOf(target);
    bool isAmongGuilds = MapUtil::isBaseScene() && myself().fightState == PK_Family;
    return user && isAmongGuilds && Sides::isLeague(user->familyId) ? allyText : notThis;
}

bool getDPK(const Thing& other) {
    const UsData* user = playerOf(other);
    if (!user) return false;
    const PlayerData& own = myself();
    int32_t scene = MapUtil::here();
    if (scene == Map_1v1 || scene == Map_Saiji) return BattlePhases::here().pkstate;
    if (!phase().value_or(true) || isSpared(*user)) return false;
    if (modeOfBattle()) return isEnemy(*user);
    if (own.fightState == PK_Family && own.familyId && Sides::isLeague(user->familyId)) return false;
    if (own.fightState != PK_PEACE && Sides::isAttack(user->familyId)) return true;
    return !isSafe(other) && isEnemy(*user);
}
