#pragma once
#include "base/bytes.h"
#include "gamedata/fightValues.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// Messages about the things in the scene: who comes into view, moves, attacks and leaves.

struct Place {  // a cell of the map
    int16_t x = 0, y = 0;
};

// Another player has come into view. The fields are copied into UsData, see recordOf(). `weapon` to `wings`, `shield`
// and `hat` are the ids of the equipment that is shown; 0 for none.
struct UserEnters {
    int64_t id = 0;
    int32_t faction = 0;
    std::string nickname;
    int32_t lvl = 0, gender = 0, chenghao = 0;
    int64_t hp = 0, maxhp = 0;
    int32_t mp = 0, maxmp = 0, NeiGong = 0, maxNeiGongMP = 0, fightState = 0;
    int32_t weapon = 0, clothes = 0, fashion = 0, wings = 0, mountsid = 0, shield = 0;
    int32_t tejie2 = 0, zhenbao = 0, spd = 0;
    int16_t px = 0, py = 0;
    int8_t dir = 5;
    int32_t stalling = 0;
    std::string stallName;  // only sent while he has a market stall
    int64_t familyId = 0;
    std::string familyName;  // only sent if he is in a guild
    int32_t hook = 0, teamKind = 0, dartState = 0, crime = 0, vip = 0;
    std::vector<int32_t> tilte;
    int32_t hat = 0, qilinglvl = 0, nhlvl = 0, bluelvl = 0, worldLevel = 0;
    int64_t teamId = 0;
    int32_t tequanLvl = 0, tejie1 = 0, vmqlvl = 0;

    template <class Stream> void body(Stream& s) {
        s(id, faction, nickname, lvl, gender, chenghao, hp, maxhp, mp, maxmp, NeiGong, maxNeiGongMP, fightState);
        s(weapon, clothes, fashion, wings, mountsid, shield, tejie2, zhenbao, spd, px, py, dir, stalling);
        if (stalling) s(stallName);
        s(familyId);
        if (familyId) s(familyName);
        s(hook, teamKind, dartState, crime, vip, tilte, hat, qilinglvl, nhlvl, bluelvl, worldLevel, teamId);
        s(tequanLvl, tejie1, vmqlvl);
    }
};
inline constexpr Push<void(UserEnters)> userCame{800001};

struct MonsterEnters {
    static constexpr bool strict = true;

    int64_t id = 0;
    int32_t cid = 0;
    int64_t hp = 0, maxhp = 0;
    int64_t killer = 0;  // the player who gets its items
    std::string customDesc, monstername;
    int32_t time = 0;  // when it died, in seconds of the server's time
    int16_t px = 0, py = 0;
    int8_t dir = 5;

    // Whether the monster is shown: it is alive, or its corpse can be searched. Otherwise the message ends after
    // `maxhp`.
    bool isThere() const;

    template <class Stream> void body(Stream& s) {
        s(id, cid, hp, maxhp);
        if (!isThere()) return s.skipRest();
        s(killer, customDesc, monstername, time, px, py, dir);
    }
};
inline constexpr Push<void(MonsterEnters)> monsterCame{800003};

struct PetEnters {
    static constexpr bool strict = true;

    int64_t id = 0;
    std::string ownerName;
    int32_t sid = 0;  // the id of its row
    int64_t ownerId = 0;
    int64_t hp = 0, maxhp = 0;
    int32_t lvl = 0, gender = 0;
    // The next eight fields are only sent for heroes.
    int32_t hudun = 0, maxhudun = 0, fashion = 0, hrwinid = 0, hrwinlvl = 0;
    int32_t shield = 0, part51 = 0, part30 = 0;
    int16_t px = 0, py = 0;
    int8_t dir = 5;

    // Whether it is a hero. Otherwise it is a summoned creature, which has a lower id.
    bool isHero() const { return id > 40'000'000'000; }

    template <class Stream> void body(Stream& s) {
        s(id, ownerName, sid, ownerId, hp, maxhp, lvl, gender);
        if (isHero()) s(hudun, maxhudun, fashion, hrwinid, hrwinlvl, shield, part51, part30);
        s(px, py, dir);
    }
};
inline constexpr Push<void(PetEnters)> petCame{800002};

struct DartEnters {
    int64_t id = 0;
    int32_t cid = 0;
    int64_t hp = 0, maxhp = 0;
    int16_t px = 0, py = 0;
    int8_t dir = 0;
    int32_t kind = 0;  // 0 for the cart of a player, other values for that of a guild
    std::string name;  // the name of this player or guild
    int64_t ownerId = 0, familyId = 0;
    std::string color;
    int32_t lvl = 0;
};

struct ProduceEnters {
    static constexpr bool strict = true;

    int64_t id = 0;
    int32_t cid = 0;
    std::string nickname;
    int16_t px = 0, py = 0;
};
inline constexpr Push<void(ProduceEnters)> plantCame{801199};

struct GatherRequest {
    int64_t id = 0;
    int32_t stops = 0;
};
struct DigRequest {  // the player searches a corpse
    int64_t id = 0;
    int32_t asks = 0;  // 1 if he only wants to know what it costs
};
struct DigAnswer {
    int32_t isDone = 0, isCosting = 0, refusal = 0;
};
struct DigCount {
    int32_t monster = 0, digs = 0;
};
// The answer to a DigRequest in the mansion, where the player can search each kind of corpse only a few times.
struct MansionDigAnswer {
    int32_t isDone = 0, isCosting = 0;
    std::vector<DigCount> counts;
};
struct Gathers {  // a player has begun or stopped to gather from a plant
    int64_t who = 0, what = 0;
    std::string name;  // the name of the player; empty if he has stopped
};

struct ToolFalls {
    int64_t id = 0;
    int16_t px = 0, py = 0;
    int32_t cid = 0;
    int32_t value = 0;  // the amount, if it is money
    int64_t owner = 0;  // the only player who may pick it up for now; 0 for all players
    int32_t index = 0;  // its place in the order in which items are picked up
    int32_t time = 0;   // when all players may pick it up, in seconds of the server's time
};
inline constexpr Push<void(ToolFalls)> itemFell{801706};

struct FireRises {
    int64_t id = 0;
    int16_t px = 0, py = 0;
};
inline constexpr Push<void(FireRises)> fireRose{801709};

struct ThingMoves {
    static constexpr bool strict = true;

    int64_t id = 0;
    int16_t spd = 0;
    ShortList<Place> pathArr;
};
inline constexpr Push<void(ThingMoves)> thingMoved{800005};

struct PlayerGo {  // the player walks along these cells
    int16_t spd = 0;
    ShortList<Place> pathArr;
};
inline constexpr Command<void(PlayerGo)> goStep{100101};

struct ScenePlace {  // where the player is now: behind an exit, or after a refused step
    int32_t sceneId = 0;
    int16_t posX = 0, posY = 0;
};
inline constexpr Command<ScenePlace(int32_t scene)> goToScene{100102};

struct ThingPlace {
    int64_t id = 0;
    int32_t isThere = 0, sceneId = 0;
    int16_t x = 0, y = 0;
};
inline constexpr Push<void(ThingPlace)> thingsNearCame{500100};

struct ThingAttacks {  // an attack, and the ids of the characters that it hits
    int64_t attackId = 0;
    int32_t skillId = 0;
    int8_t skillLvl = 0;
    Place targetPoint;
    int8_t dir = 0;
    int32_t gongsha = 0;
    ShortList<int64_t> targets;
};

struct OfflineHook {
    int32_t seconds = 0;          // how long the player was away
    std::vector<int32_t> equips;  // the equipment that his character has found in this time
};
inline constexpr Command<OfflineHook()> askOffline{102701};

inline constexpr Command<void()> beReady{100009};  // the scene is loaded: asks for the things in it
inline constexpr Command<int32_t(int32_t station, int32_t index, int32_t item)> flyToStation{100132};
inline constexpr Command<void(int32_t scene, int16_t x, int16_t y, int32_t)> flyToPlace{100141};
inline constexpr Command<int32_t()> askVillage{100142};  // the local server doesn't answer it
inline constexpr Command<FightValues()> askAttributes{100201};
inline constexpr Command<void()> askWorshippedOnes{100631};
// Tells the server on which platform the client runs. Without a body, this command asks for the player's hero.
inline constexpr Command<void(int32_t isAndroid)> tellPlatform{100687};
inline constexpr Command<void(int32_t way)> chooseMazeWay{102211};
inline constexpr Incoming appearanceChanged{800004};  // its body depends on the kind of change, see OnInfo
inline constexpr Push<void(int64_t id)> thingGone{800006};
inline constexpr Push<void(int64_t id)> thingStays{800009};
inline constexpr Incoming valuesChanged{800309};  // its body depends on the kind of change, see OnFight
