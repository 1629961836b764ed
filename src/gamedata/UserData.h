#pragma once
#include "base/value.h"
#include "gamedata/ThingData.h"
#include "script/session.h"

// The data of the character that is played on this client.
struct PlayerData : UsData {
    enum Revive {
        REVIVE_TOWN,
        REVIVE_LOCAL,
        REVIVE_RANDOM,
        REVIVE_DUP,
        REVIVE_ROM_ONE,
        REVIVE_ROM_TWO,
        REVIVE_LOCAL_NONE
    };
    PlayerData() {
        self = true;
        kind = AnKind::PLAYER;
        spd = 250;
    }

    int64_t exp = 0, maxexp = 0;                        // the experience, and that which the next level needs
    int64_t yb = 0, bdyuanbao = 0;                      // ingots, and bound ingots, which can't be traded
    int64_t money = 0, gift = 0;                        // prices in coins are paid from `gift`
    int32_t lunlvl = 0, lunexp = 0, lunpoin = 0;        // level, experience and points of the reincarnation
    int32_t trangeXW = 0, currTranXW = 0, tranNum = 0;  // for the next rebirth
    int32_t NeiGongLvl = 0, tf = 0, gongxunzhi = 0, DrinkerNum = 0;
    int64_t NeiGongExp = 0;
    int32_t vipLeftTime = 0;  // above 0 while the player has a VIP level only on trial, without its benefits
    int32_t chuanhui = 0;     // 0 if the player may still found a guild
    std::string teamname;     // the name of the team's leader
    int32_t ZhenYing = 0;     // the player's side in the battle of the camps
    int32_t hook = 0, resvenum = 0, ChoujiangJifen = 0, baonum = 0, tanbaoState = 0, cttime = 0;

    std::vector<std::shared_ptr<PetData>>
        heroId;  // the player's heroes. There is one for each class; the index is class - 1
    std::vector<int32_t> hrshenId;
    int32_t hrwinid = 0, hrwinlvl = 0, hrwinexp = 0, hrzhNum = 0, hrgjmoshi = 0, loginNum = 0, jmexp = 0;
};

// A guild, for the list of all guilds.
struct Hhvo {
    int64_t id = 0;
    std::string name, huleader;
    int32_t lvl = 0, user_num = 0, severID = 0;
    int32_t index = 0;     // the place in the list, from 1
    int32_t type = 0;      // 1 if the player is its leader, 2 if he is a member
    int32_t shenqing = 0;  // 1 if he has asked to join it

    // The following fields are only set for the player's own guild.
    std::string desc;
    int64_t money = 0;
    int32_t state = 4;     // the player's post: 0 for the leader, 1 for his deputy
    int32_t gongxian = 0;  // his contribution points
    int32_t hasAwad = 0, cangkuLvl = 0, cangTime = 0;
    int32_t zidong = 1;  // 0 if new members are accepted automatically
};

// The player's character, his guild and his account.
struct UserData : Owner {
    PlayerData data;
    std::vector<int32_t> funArr;  // the player's classes. The first one is that with which he began
    Hhvo hcData;                  // his guild
    int32_t line = 1;             // his line: busy scenes exist several times, so that the players are distributed
    int32_t shenbingId = 0;       // the divine weapon that he carries
    bool foundsGuild = false;     // he is founding a guild, so he isn't welcomed as a new member
    bool wallow = false;          // his playing time is limited, because he hasn't proved his age. For scripts
    int32_t fangAwardState = -1;  // the reward for proving his real name: -1 unknown, 0 not taken yet, 1 taken

    int32_t getBaseFun() const { return funArr.empty() ? data.faction : funArr[0]; }  // his first class
    int32_t vipNum() const { return data.vipLeftTime > 0 ? 0 : data.vip; }            // without a VIP level on trial
    // getCurrVip() returns the row with the benefits of the player's VIP level, and getCurrTeQuan() that of the
    // privilege that he has bought. Null if he has none.
    const Value& getCurrVip() const;
    const Value& getCurrTeQuan() const;
};

inline PlayerData& myself() { return session<UserData>().data; }

// Whether the player has reached a level. 1002 means two rebirths, and 10002 two reincarnations.
bool hasReached(int32_t level);
