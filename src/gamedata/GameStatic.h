#pragma once
#include "base/owner.h"
#include "base/value.h"

#include <vector>

// Values that one feature sets and others read.
struct GameStatic : Owner {
    int32_t mcid = 0;          // the player's mount; 0 for none
    int32_t tejieLvl = 0;      // the level of his special ring
    int32_t currTTT = 0;       // his floor in the tower, from 0
    int32_t chongzhiNum = 0;   // how many ingots he has bought
    int32_t hongbaoIndex = 0;  // the tab that is shown when the window with the guild's red packets opens next
    int32_t Hangjieshu = 0;    // the number in the latest announcement
    bool isUnfolded = false;   // the buttons of all activities are shown, which cover a part of the scene

    // The abilities that the player can improve. The event "upzhukong_singered" uses these numbers as well.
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
    std::vector<int32_t> Listrr;  // those that he can improve now

    // Numbers that only scripts use: each stands for a list of bosses.
    enum Bosses { bossteShu = 4, KuaMinId = 17500, kuafuId = 31300 };
    // Whether a scene contains a boss that the player fights alone.
    static bool isPersonalBoss(int32_t id);

    // Leads the player to an activity: it opens a window or enters a scene, as the row of the table "activity" says. If
    // his level is too low, he is told.
    void sendes(const Value& row);
};
