#pragma once
#include "gamedata/FriendVO.h"

// What one can do with another player, by the numbers that menus have.
struct UserGNControl {
    enum Action : int32_t {
        ADDfriend,
        LOOK,
        TALK,
        FLLOW,
        Team,
        DelFriend,
        Delblack,
        AddBlack,
        COPYname,
        Jiaoyi,
        DelConFriend,
        ZHUANRANG,  // 11 to 16: posts of a guild
        TISHENGZHANGLAO,
        TISHENGFUHUIZHANG,
        TICHUHANGHUI,
        JIANGDIZHANGLAO,
        JIANGDICHENGYUAN,
        T_team,
        T_DuiZhang,
        L_renMing,  // 19 to 21: posts of a city
        L_xie,
        L_yijiao
    };
    // Whoever is looked at is shown in `view`, a panel's key. `isleader`: he leads a team, which one can join; in the
    // rankings his hero is looked at.
    static void clickother(int action, const FriendVO& other, const std::string& view = "otherinfo",
                           bool isleader = false);

    // In some scenes nobody may speak. The player is told.
    static bool refusesSpeech();

    static inline std::string Coypname;                // the name that was copied last
    static inline std::string lookView = "otherinfo";  // where the last one was looked at
};
