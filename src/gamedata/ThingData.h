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

// What is known of a thing in the scene. Places are cells of the map; directions go from 1, up, clockwise to 8.
struct ThingData {
    virtual ~ThingData() = default;
    std::string look() const { return cid ? std::to_string(cid) : model; }

    int64_t id = 0;
    AnKind::Kind kind{};
    int32_t cid = 0;       // of its row
    std::string model;     // of scenery, which has none: what it looks like
    std::string nickname;  // what is written over it
    int32_t gender = 0;    // 1 male, 2 female
    int32_t faction = 0;   // class, from 1 to 3
    int16_t px = 0, py = 0;
    int8_t dir = 5;
    int32_t index = 0, actiontype = 0;  // of things on the ground and effects
    int64_t pickID = 0;                 // who alone may pick it up for now; 0 for everybody
    int64_t time = 0;                   // a second of the server: when others may pick it up, or when a monster died
};

// A living one.
struct AnData : ThingData {
    // The level that counts for items: rebirths begin at 1000.
    int32_t uselvl() const { return trangeLvl > 0 ? 1000 + trangeLvl : lvl; }

    bool self = false;  // the player's own
    int32_t lvl = 0, trangeLvl = 0;
    int64_t hp = 0, maxhp = 0;
    int32_t mp = 0, maxmp = 0, NeiGong = 0, maxNeiGongMP = 0, hudun = 0, maxhudun = 0;
    int32_t spd = 100;
    int32_t crime = 0, tequanLvl = 0;

    // Attributes as the server lists them. Rates count hundredths of a per cent.
    int32_t attmin = 0, attmax = 0, magicmin = 0, magicmax = 0, daomin = 0, daomax = 0;
    int32_t defmin = 0, defmax = 0, magdefmin = 0, magdefmax = 0;
    int32_t mingzhong = 0, shanbi = 0, cirt = 0, cirtlv = 0, renxing = 0, gedang = 0, fanshang = 0, lucky = 0;
    int32_t shenyou = 0, shihun = 0, attadd = 0, attmian = 0, shensheng = 0, heromian = 0, baolv = 0;

    bool fighting = false, isfly = false;
    std::shared_ptr<ThingAttackVO> attacking;
    std::vector<int32_t> tilte;  // titles, in the order of their coming

    // Of monsters and NPCs.
    int32_t npcType = 0;                 // what an NPC does for the player
    std::string npcKind;                 // a title, or its number
    int32_t boss = 0;                    // see AnKind
    int64_t killer = 0;                  // who gets what a boss leaves
    std::string customDesc;              // his name
    std::vector<int32_t> personCidArr;   // clothes, weapon and wings of those that look like people
    int32_t select_w = 0, select_h = 0;  // where a finger selects it, in pixels; 0 as it is drawn
    int32_t winId = 0;
    int32_t shibeiid = 0;  // a stele: what it stands for, and the seconds that are left
    double shibeistate = 0;
    std::string shibeiname, monstername;
};

// A player.
struct UsData : AnData {
    // His server, and his side in the siege, from 1 to 8.
    int32_t Isp() const { return static_cast<int32_t>(id / 100000); }
    int32_t getLongChengIndex() const { return Isp() % 8 ? Isp() % 8 : 8; }

    int32_t sceneId = 0, worldLevel = 0, zhandou = 0;
    int32_t fightState = 0;  // whom he fights
    int32_t chenghao = 0;    // official rank

    int64_t familyId = 0;
    std::string familyName;
    int32_t familyLvl = 0, familyState = 4;  // post: 0 leader, 1 deputy
    int64_t teamId = 0;
    int32_t teamKind = 0;  // 1 member, 2 leader
    bool leader() const { return teamKind == 2; }
    // What he wears at a part, or nothing.
    std::shared_ptr<EquipVO> wornAt(int32_t part) const {
        auto place = static_cast<size_t>(part - 1);
        return place < eqvoarr.size() ? eqvoarr[place] : nullptr;
    }
    void wear(int32_t part, std::shared_ptr<EquipVO> piece) {
        eqvoarr.resize(std::max(eqvoarr.size(), static_cast<size_t>(part)));
        eqvoarr[static_cast<size_t>(part - 1)] = std::move(piece);
    }

    int32_t vip = 0;
    int32_t isHorL = 0, hlvl = 0, nhlvl = 0, bluelvl = 0, nbluelvl = 0;  // badges of the operators
    int32_t stalling = 0;                                                // not 0 while he sells things
    std::string stallName;
    int32_t dartState = 0, isDart = 0;

    std::map<int32_t, int32_t> equips;              // what is seen of his equipment, by its part
    std::vector<std::shared_ptr<EquipVO>> eqvoarr;  // what he wears; a part stands at its number - 1
    std::vector<std::shared_ptr<GemVO>> baoshiPart;
    int32_t mountsid = 0, zhenbao = 0, qilinglvl = 0, tejie1 = 0, tejie2 = 0, vmqlvl = 0;
    int64_t weiMing = 0;
    int32_t weiMingLvl = 0, eqJifen = 0, benyuanTime = 0, go_mapTime = 0;
    std::vector<int32_t> otherJop, zhiyz, zhidk;
};

// A summoned creature or a hero who goes with a player.
struct PetData : AnData {
    enum Type { Type_zhaohuan = 1, Type_zhanshen = 2 };
    PetData() { kind = AnKind::PET; }

    Type PetType = Type_zhaohuan;
    int64_t ownerId = 0;
    std::string ownerName;
    int32_t sid = 0, mxId = 0;     // its row, and whose pictures it has
    int32_t gjstate = 0;           // 1 summoned
    int32_t dietime = 0;           // until it comes back to life
    int32_t jmexp = 0, jmlvl = 0;  // meridians
    int32_t hrwinid = 0, hrwinlvl = 0;
    std::map<int32_t, int32_t> equips;
    std::vector<std::shared_ptr<EquipVO>> nyequptarr;
    std::vector<std::shared_ptr<SkillVO>> hrSkill;
};

// An escort's cart.
struct DartData : AnData {
    DartData() { kind = AnKind::DART; }

    int64_t ownerId = 0, familyId = 0;
    std::string ownerName, familyName, dartColor;
    int32_t sceneId = 0;
};

struct NpcData : AnData {
    NpcData() { kind = AnKind::NPC; }
};
