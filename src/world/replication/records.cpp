#include "world/replication/records.h"

#include "base/random.h"
#include "config/ServerConfig.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "login/RoleName.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t firstItem = 10;            // lower ids are kinds of money
constexpr int32_t hornRing = 51, seal = 30;  // parts of the equipment

// The data that all things have.
template <class Data, class Entered> std::shared_ptr<Data> made(AnKind::Kind kind, const Entered& entered) {
    auto data = std::make_shared<Data>();
    data->kind = kind;
    data->id = entered.id;
    data->px = entered.px;
    data->py = entered.py;
    return data;
}

// The data that all living things have.
template <class Data, class Entered> std::shared_ptr<Data> madeLiving(AnKind::Kind kind, const Entered& entered) {
    auto data = made<Data>(kind, entered);
    data->dir = entered.dir;
    data->hp = entered.hp;
    data->maxhp = entered.maxhp;
    return data;
}

// A random number from 0 to `count` - 1.
int32_t draw(int32_t count) { return std::min(static_cast<int32_t>(chance() * count), count - 1); }

// The monsters that the player fights in the arena pretend to be players: they get a random name and a similar level.
void disguiseAsPlayer(AnData& monster) {
    int32_t server = std::max(ServerConfig::isp - draw(10), 1);
    monster.nickname = "s" + std::to_string(server) + "." + RoleName::randomNanme();
    monster.lvl = myself().lvl - 5 + draw(10);
    monster.gender = 1;
}

}  // namespace

// Creates the data of another player. Most fields have the same names as in the message.
std::shared_ptr<UsData> recordOf(const UserEnters& user) {
    auto data = madeLiving<UsData>(AnKind::USER, user);
    data->faction = user.faction;
    data->nickname = user.nickname;
    data->lvl = user.lvl;
    data->gender = user.gender;
    data->chenghao = user.chenghao;
    data->mp = user.mp;
    data->maxmp = user.maxmp;
    data->NeiGong = user.NeiGong;
    data->maxNeiGongMP = user.maxNeiGongMP;
    data->fightState = user.fightState;
    data->equips = {{EqConst::WEAPON, user.weapon}, {EqConst::CLOTHING, user.clothes}, {EqConst::SHIZ, user.fashion},
                    {EqConst::WING, user.wings},    {EqConst::HUDUN, user.shield},     {EqConst::DOULI, user.hat}};
    data->mountsid = user.mountsid;
    data->tejie2 = user.tejie2;
    data->zhenbao = user.zhenbao;
    data->spd = user.spd;
    data->stalling = user.stalling;
    data->stallName = user.stallName;
    data->familyId = user.familyId;
    data->familyName = user.familyName;
    data->teamKind = user.teamKind;
    data->teamId = user.teamId;
    data->dartState = user.dartState;
    data->crime = user.crime;
    data->vip = user.vip;
    data->tilte = user.tilte;
    data->qilinglvl = user.qilinglvl;
    data->nhlvl = data->trangeLvl = user.nhlvl;
    data->bluelvl = user.bluelvl;
    data->worldLevel = user.worldLevel;
    data->tequanLvl = user.tequanLvl;
    data->tejie1 = user.tejie1;
    data->vmqlvl = user.vmqlvl;
    return data;
}

std::shared_ptr<AnData> recordOf(const MonsterEnters& monster) {
    auto data = madeLiving<AnData>(AnKind::MONSTER, monster);
    data->cid = monster.cid;
    data->time = monster.time;
    data->killer = monster.killer;
    data->customDesc = monster.customDesc;
    data->monstername = monster.monstername;
    MoreUtil::robot(*data);
    if (MapUtil::isAi1V1()) disguiseAsPlayer(*data);
    return data;
}

// Creates the data of a pet. `sid` is the class of a hero, or the row of a summoned creature.
std::shared_ptr<PetData> recordOf(const PetEnters& pet) {
    auto data = madeLiving<PetData>(AnKind::PET, pet);
    data->PetType = pet.isHero() ? PetData::Type_zhanshen : PetData::Type_zhaohuan;
    data->cid = pet.sid;
    data->sid = pet.sid;
    data->ownerId = pet.ownerId;
    data->ownerName = pet.ownerName;
    if (pet.isHero()) {
        data->faction = pet.sid;
        data->gender = pet.gender;
        data->hudun = pet.hudun;
        data->maxhudun = pet.maxhudun;
        data->hrwinid = pet.hrwinid;
        data->hrwinlvl = pet.hrwinlvl;
        data->equips = {{EqConst::SHIZ, pet.fashion},
                        {EqConst::WING, pet.hrwinid},
                        {EqConst::HUDUN, pet.shield},
                        {hornRing, pet.part51},
                        {seal, pet.part30}};
    }
    MoreUtil::robot(*data, false);  // adds the values of its row in the table, also a level
    data->lvl = pet.lvl;            // the message has the real one
    return data;
}

std::shared_ptr<ThingData> recordOf(const ProduceEnters& produce) {
    auto data = made<ThingData>(AnKind::PRODUCE, produce);
    data->cid = produce.cid;
    data->nickname = table("grass")[produce.cid].s("name", produce.nickname);
    return data;
}

// Creates the data of an item on the ground. The name of money begins with the amount, as in "100金币".
std::shared_ptr<ThingData> recordOf(const ToolFalls& tool) {
    const Value& row = table("item")[tool.cid];
    if (row.isNull()) return nullptr;
    auto data = made<ThingData>(AnKind::TOOL, tool);
    data->cid = tool.cid;
    data->actiontype = tool.value;
    data->pickID = tool.owner;
    data->index = tool.index;
    data->time = tool.time;
    bool isMoney = tool.cid < firstItem;
    data->nickname = isMoney ? std::to_string(tool.value) + row.s("name") : row.s("name");
    return data;
}

std::shared_ptr<ThingData> recordOf(const FireRises& fire) { return made<ThingData>(AnKind::HUOQIANG, fire); }
