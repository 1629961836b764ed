#pragma once
#include "gamedata/FriendVO.h"

// Actions that the player can carry out for another player. Menus name them by their numbers.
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
        ZHUANRANG,  // 11 to 16 change the post of a member of the guild
        TISHENGZHANGLAO,
        TISHENGFUHUIZHANG,
        TICHUHANGHUI,
        JIANGDIZHANGLAO,
        JIANGDICHENGYUAN,
        T_team,
        T_DuiZhang,
        L_renMing,  // 19 to 21 change a post in the player's city
        L_xie,
        L_yijiao
    };
    // Carries out an Action, after a question if it can't be undone. `view` is the key of the panel that shows the
    // equipment of the other player. `isleader` has two meanings: for Team, the other player leads a team which the
    // player can join; for LOOK in the rankings, the player looks at the other one's hero.
    static void clickother(int action, const FriendVO& other, const std::string& view = "otherinfo",
                           bool isleader = false);

    // Whether the player is in a scene in which nobody can use the chat. Then he is told so.
    static bool refusesSpeech();

    static inline std::string Coypname;                // the last name that was copied
    static inline std::string lookView = "otherinfo";  // the `view` of the last action
};
