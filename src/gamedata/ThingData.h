#pragma once
#include "gamedata/AnKind.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct EquipVO;
struct GemVO;
struct SkillVO;
struct ThingAttackVO;

// The data of anything in a scene: a character, a monster, an item on the ground, an effect.
struct ThingData {
    virtual ~ThingData() = default;
    // The name of its model.
    std::string look() const { return cid ? std::to_string(cid) : model; }

    int64_t id = 0;
    AnKind::Kind kind{};
    int32_t cid = 0;         // the id of its row in a table
    std::string model;       // the name of the model for scenery, which has no row
    std::string nickname;    // the name that is shown above it
    int32_t gender = 0;      // 1 male, 2 female
    int32_t faction = 0;     // the class, from 1 to 3
    int16_t px = 0, py = 0;  // the cell on which it stands
    int8_t dir = 5;          // the direction in which it looks: 1 is up, and the others follow clockwise up to 8
    int32_t index = 0, actiontype = 0;  // only for items on the ground and effects
    int64_t pickID = 0;                 // the only player who may pick the item up for now; 0 for all players
    // A time in seconds of the server's clock: for an item when all players may pick it up, for a monster when it died.
    int64_t time = 0;
};

// The data of a living thing: a player, a monster, an NPC or a pet.
struct AnData : ThingData {
    // Items state the level that they need as a single number: 80 means the level 80, and 1002 means two rebirths. This
    // returns the level of the character in the same form.
    int32_t uselvl() const { return trangeLvl > 0 ? 1000 + trangeLvl : lvl; }

    bool self = false;  // it is the player of this client, or belongs to him
    int32_t lvl = 0, trangeLvl = 0;
    int64_t hp = 0, maxhp = 0;
    int32_t mp = 0, maxmp = 0, NeiGong = 0, maxNeiGongMP = 0, hudun = 0, maxhudun = 0;
    int32_t spd = 100;
    int32_t crime = 0, tequanLvl = 0;

    // The attributes, see fightValues.h. Rates are in hundredths of a percent.
    int32_t attmin = 0, attmax = 0, magicmin = 0, magicmax = 0, daomin = 0, daomax = 0;
    int32_t defmin = 0, defmax = 0, magdefmin = 0, magdefmax = 0;
    int32_t mingzhong = 0, shanbi = 0, cirt = 0, cirtlv = 0, renxing = 0, gedang = 0, fanshang = 0, lucky = 0;
    int32_t shenyou = 0, shihun = 0, attadd = 0, attmian = 0, shensheng = 0, heromian = 0, baolv = 0;

    bool fighting = false, isfly = false;
    std::shared_ptr<ThingAttackVO> attacking;
    std::vector<int32_t> tilte;  // the titles, in the order in which the character got them

    // The following members are only used for monsters and NPCs.
    int32_t npcType = 0;                // what an NPC does for the player
    std::string npcKind;                // the NPC's title, or the number of a text with it
    int32_t boss = 0;                   // the kind of boss, see AnKind
    int64_t killer = 0;                 // the player who gets the items that a boss drops
    std::string customDesc;             // the name of this player
    std::vector<int32_t> personCidArr;  // clothes, weapon and wings, if it looks like a player
    int32_t select_w = 0,
            select_h = 0;  // the size of the area in which a tap selects it, in pixels; 0 for its drawn size
    int32_t winId = 0;
    int32_t shibeiid = 0;    // for a stele, which tells when a boss returns: the id of this boss
    double shibeistate = 0;  // when the boss returns, in seconds of the server's time
    std::string shibeiname, monstername;
};

// The data of a player.
struct UsData : AnData {
    // The player's server, and his side in the guild city, from 1 to 8. Both follow from his id.
    int32_t Isp() const { return static_cast<int32_t>(id / 100000); }
    int32_t getLongChengIndex() const { return Isp() % 8 ? Isp() % 8 : 8; }

    int32_t sceneId = 0, worldLevel = 0, zhandou = 0;
    int32_t fightState = 0;  // which other players he attacks
    int32_t chenghao = 0;    // the official rank

    int64_t familyId = 0;  // the guild
    std::string familyName;
    int32_t familyLvl = 0, familyState = 4;  // the post in the guild: 0 for the leader, 1 for his deputy
    int64_t teamId = 0;
    int32_t teamKind = 0;  // 1 member, 2 leader
    bool leader() const { return teamKind == 2; }
    // The equipment that the player wears on a part; null for none.
    std::shared_ptr<EquipVO> wornAt(int32_t part) const {
        auto place = static_cast<size_t>(part - 1);
        return place < eqvoarr.size() ? eqvoarr[place] : nullptr;
    }
    void wear(int32_t part, std::shared_ptr<EquipVO> piece) {
        eqvoarr.resize(std::max(eqvoarr.size(), static_cast<size_t>(part)));
        eqvoarr[static_cast<size_t>(part - 1)] = std::move(piece);
    }

    int32_t vip = 0;
    int32_t isHorL = 0, hlvl = 0, nhlvl = 0, bluelvl = 0, nbluelvl = 0;  // VIP levels at the platforms of the operators
    int32_t stalling = 0;                                                // not 0 while he has a market stall
    std::string stallName;
    int32_t dartState = 0, isDart = 0;

    std::map<int32_t, int32_t> equips;              // the visible equipment: from the part to the item's `cid`
    std::vector<std::shared_ptr<EquipVO>> eqvoarr;  // all equipment. The index is the part - 1
    std::vector<std::shared_ptr<GemVO>> baoshiPart;
    int32_t mountsid = 0, zhenbao = 0, qilinglvl = 0, tejie1 = 0, tejie2 = 0, vmqlvl = 0;
    int64_t weiMing = 0;
    int32_t weiMingLvl = 0, eqJifen = 0, benyuanTime = 0, go_mapTime = 0;
    std::vector<int32_t> otherJop, zhiyz, zhidk;
};

// The data of a pet: a summoned creature or a hero who accompanies a player.
struct PetData : AnData {
    enum Type { Type_zhaohuan = 1, Type_zhanshen = 2 };
    PetData() { kind = AnKind::PET; }

    Type PetType = Type_zhaohuan;
    int64_t ownerId = 0;
    std::string ownerName;
    int32_t sid = 0, mxId = 0;     // the id of its row, and that of the row whose model it uses
    int32_t gjstate = 0;           // 1 if the hero is summoned
    int32_t dietime = 0;           // the time until it is revived
    int32_t jmexp = 0, jmlvl = 0;  // experience and level of the hero's meridians
    int32_t hrwinid = 0, hrwinlvl = 0;
    std::map<int32_t, int32_t> equips;
    std::vector<std::shared_ptr<EquipVO>> nyequptarr;
    std::vector<std::shared_ptr<SkillVO>> hrSkill;
};

// The data of a cart that a player escorts to another place.
struct DartData : AnData {
    DartData() { kind = AnKind::DART; }

    int64_t ownerId = 0, familyId = 0;
    std::string ownerName, familyName, dartColor;
    int32_t sceneId = 0;
};

struct NpcData : AnData {
    NpcData() { kind = AnKind::NPC; }
};
