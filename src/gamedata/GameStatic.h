#pragma once
#include "base/owner.h"
#include "base/value.h"

#include <vector>

// A few things that one feature knows and others ask for.
struct GameStatic : Owner {
    int32_t mcid = 0;          // the mount that the player has, 0 for none
    int32_t tejieLvl = 0;      // of his special ring
    int32_t currTTT = 0;       // floor of the tower, from 0
    int32_t chongzhiNum = 0;   // ingots that he has bought
    int32_t hongbaoIndex = 0;  // the tab on which the guild's red packets open next
    int32_t Hangjieshu = 0;    // the last number that was announced
    bool isUnfolded = false;   // the rows of activities, which reach far into the scene

    // What the player could make stronger now; the numbers are known to "upzhukong_singered" as well.
    enum Strength {
        NEIGONG,
        TIANFU,
        ZHUANSHENG,
        ZHANQI,
        JINGMAI,
        JINENG,
        TUPO,
        LONGYU,
        LONGLIN,
        LONGJING,
        LONGDAN,
        LONGWEN,
        DUANZAO,
        LIANJIN,
        BAOSHI,
        DAZAO,
        SHENSHI,
        CHIBANG,
        DAMO,
        ZUOQI,
        GUANZHI,
        XUNZHANG,
        SHENGWANG,
        SHOUCANG
    };
    std::vector<int32_t> Listrr;

    // Lists of bosses.
    enum Bosses { bossteShu = 4, KuaMinId = 17500, kuafuId = 31300 };
    static bool isPersonalBoss(int32_t id);

    // Takes the player to an event, a row of the table "activity", if he has the level for it.
    void sendes(const Value& row);
};
