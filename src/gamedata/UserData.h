#pragma once
#include "base/value.h"
#include "gamedata/ThingData.h"
#include "script/session.h"

// The player's own character.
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

    int64_t exp = 0, maxexp = 0;  // and what it takes to get to the next level
    int64_t yb = 0, bdyuanbao = 0, money = 0, gift = 0;
    int32_t lunlvl = 0, lunexp = 0, lunpoin = 0;        // reincarnation
    int32_t trangeXW = 0, currTranXW = 0, tranNum = 0;  // rebirth
    int32_t NeiGongLvl = 0, tf = 0, gongxunzhi = 0, DrinkerNum = 0;
    int64_t NeiGongExp = 0;
    int32_t vipLeftTime = 0;  // 1 while the VIP level is a lent one, which brings no privileges
    int32_t chuanhui = 0;     // 0 as long as he may still found a guild
    std::string teamname;     // of the leader
    int32_t ZhenYing = 0;     // his camp in battles of camps
    int32_t hook = 0, resvenum = 0, ChoujiangJifen = 0, baonum = 0, tanbaoState = 0, cttime = 0;

    std::vector<std::shared_ptr<PetData>> heroId;  // by class, from 0
    std::vector<int32_t> hrshenId;
    int32_t hrwinid = 0, hrwinlvl = 0, hrwinexp = 0, hrzhNum = 0, hrgjmoshi = 0, loginNum = 0, jmexp = 0;
};

// A guild, as lists show it.
struct Hhvo {
    int64_t id = 0;
    std::string name, huleader;
    int32_t lvl = 0, user_num = 0, severID = 0;
    int32_t index = 0;     // in the list, from 1
    int32_t type = 0;      // the player is 1 its leader, 2 a member
    int32_t shenqing = 0;  // 1 when he has asked to join

    // Of the player's own one.
    std::string desc;
    int64_t money = 0;
    int32_t state = 4;     // his post: 0 leader, 1 deputy
    int32_t gongxian = 0;  // what he has done for it
    int32_t hasAwad = 0, cangkuLvl = 0, cangTime = 0;
    int32_t zidong = 1;  // whether everybody who asks may join
};

// What is known of the player beside his figure.
struct UserData : Owner {
    PlayerData data;
    std::vector<int32_t> funArr;  // classes that he has, the first one from the start
    Hhvo hcData;                  // his guild
    int32_t line = 1;             // the copy of the world that he is in
    int32_t shenbingId = 0;       // the divine weapon that he carries
    bool foundsGuild = false;     // he has just done it, and needn't be told that he is in one
    bool wallow = false;          // his time in the game is limited, as nobody vouches for his age; for scripts
    int32_t fangAwardState = -1;  // the reward for giving his real name: -1 unknown, 0 not taken yet

    int32_t getBaseFun() const { return funArr.empty() ? data.faction : funArr[0]; }
    int32_t vipNum() const { return data.vipLeftTime > 0 ? 0 : data.vip; }
    // What his VIP level and his privilege bring; null for none.
    const Value& getCurrVip() const;
    const Value& getCurrTeQuan() const;
};

inline PlayerData& myself() { return session<UserData>().data; }

// Whether he has reached a level. Above 1000 it counts rebirths, above 10000 reincarnations.
bool hasReached(int32_t level);
