#pragma once
#include "config/Setting.h"
#include "net/messages.h"
#include "screens/messages.h"

#include <cstdint>
#include <string>
#include <vector>

// The messages of the login, from the account to the data of the chosen character. The login has these steps:
//   askForGate        the login server tells the address of the game server
//   enterGate         the game server answers with the characters of the account
//   makeRole          creates a new character, if the player wants one
//   chooseRole        selects a character. The server answers with the lines, the parallel copies of the world
//   chooseLine        enters one of them
//   ownRecordCame     the server sends the data of the character, and the game begins

struct LoginRequest {  // the account, as the channel or the program's parameters have named it
    std::string user, key, time;
    int32_t isp = 0, vd = 0;
};
struct GateAddress {
    std::string host;  // "localhost" means the same computer as the login server
    int32_t port = 0;
};
inline constexpr Command<GateAddress(LoginRequest)> askForGate{100000};

struct EnterRequest {
    LoginRequest account;
    int32_t platform = 0;  // 1 for an iPhone, 2 for all other devices
    std::string device, appid;
};
struct RoleVO {  // a character of the account
    int64_t id = 0;
    std::string nickname;
    int32_t lvl = 0;
    int32_t gender = 0;  // 1 male, 2 female
    int32_t xuanfu = 0;
    int32_t sceneId = 0;
    int16_t px = 0, py = 0;
    int32_t lastLoginTime = 0;
    int32_t faction = 0;  // the class: 1 warrior, 2 mage, 3 taoist
};
inline constexpr Command<std::vector<RoleVO>(EnterRequest)> enterGate{100001};
inline constexpr Push<void(std::vector<RoleVO>)> roleListCame{500005};  // the same list, without a command

struct SceneLineVO {   // the address of the server for a scene
    int32_t line = 0;  // the line to which this address belongs; 0 for all lines without an own address
    int32_t scene = 0;
    std::string host;
    int32_t port = 0;
};
inline constexpr Command<std::vector<SceneLineVO>()> listSceneServers{100017};
inline constexpr Command<std::vector<Line>(int32_t index)> chooseRole{100013};

struct NewRole {
    std::string nickname;
    int32_t gender = 0, faction = 0;
};
struct CreatedRole {
    int32_t sceneId = 0;
    int16_t px = 0, py = 0;
    int64_t id = 0;
};
inline constexpr Command<CreatedRole(NewRole)> makeRole{100002};

struct EnteredUser {
    std::string name;
    int32_t gender = 0, faction = 0;
};
inline constexpr Push<void(EnteredUser)> userEntered{800099};  // another player has entered the game

// The data of the player's character. The fields have the names and meanings of those in PlayerData, to which they are
// copied (AnUtil.cpp).
struct PlayerRecord {
    int64_t id = 0;
    std::string nickname;
    int32_t lvl = 1, faction = 0;
    int64_t exp = 0;
    int32_t gender = 0, chenghao = 0;
    int64_t hp = 0, maxhp = 0;
    int32_t mp = 0, maxmp = 0;
    int32_t weapon = 0, clothes = 0, fashion = 0, wings = 0, shield = 0;
    int32_t tejie2 = 0, zhenbao = 0, gongxunzhi = 0, fightState = 0;
    int32_t sceneId = 0;
    int16_t px = 0, py = 0;
    int8_t dir = 0;
    int64_t yb = 0;
    int32_t chuanhui = 0, qilinglvl = 0, bluelvl = 0, shenbingId = 0;
    int64_t gift = 0;
    int32_t serverTime = 0;  // in seconds
    int32_t hat = 0, mountsid = 0;
    int64_t familyId = 0;
    std::string familyName;  // the name and level of the guild are only transmitted if the player has one
    int32_t familyLvl = 0;
    int32_t vip = 0, NeiGong = 0, maxNeiGongMP = 0, dartState = 0, hook = 0, zhandou = 0, crime = 0, resvenum = 0;
    int32_t worldLevel = 0;
    std::vector<int32_t> tilte;
    int32_t tequanLvl = 0, cttime = 0;
    std::string leastVersion, leastVersionIphone;  // the player must update an older client
    std::vector<int32_t> funArr;                   // the classes; the first one is that with which he began
    int32_t time = 0;

    template <class Stream> void body(Stream& s) {
        s(id, nickname, lvl, faction, exp, gender, chenghao, hp, maxhp, mp, maxmp);
        s(weapon, clothes, fashion, wings, shield, tejie2, zhenbao, gongxunzhi, fightState, sceneId, px, py, dir);
        s(yb, chuanhui, qilinglvl, bluelvl, shenbingId, gift, serverTime, hat, mountsid, familyId);
        if (familyId) s(familyName, familyLvl);
        s(vip, NeiGong, maxNeiGongMP, dartState, hook, zhandou, crime, resvenum, worldLevel, tilte, tequanLvl, cttime);
        s(leastVersion, leastVersionIphone, funArr, time);
    }
};
inline constexpr Push<void(PlayerRecord)> ownRecordCame{500004};

// Some channels limit the playing time of players whose real name they don't know. This tells the server what the
// channel has said. The switches are 1 if the rule is used.
struct WallowReport {
    int32_t userType = 0;                   // whether the channel knows his real name, see ServerConfig::cm
    int32_t award = 0;                      // 1 if the player takes the reward for it now
    int32_t antiAddiction = 0;              // the playing time is limited at all
    int32_t expSwitch = 0, itemSwitch = 0;  // after some hours he gets less experience, or no items
    int32_t tipsSwitch = 0;                 // he is told how long he has played
};
struct WallowState {
    int32_t reserved = 0;
    int32_t seconds = 0;     // how long he may still play today
    int32_t awardState = 0;  // the reward for the real name: 0 not taken yet, 1 taken
};
inline constexpr Command<WallowState(WallowReport)> reportRealName{100019};

inline constexpr Command<void(int32_t index)> removeRole{100003};
inline constexpr Command<void(SettingsUpdate)> saveSettings{100007};
inline constexpr Command<SettingsReply()> askSettings{100008};
inline constexpr Command<void(int32_t line)> chooseLine{100014};
inline constexpr Push<void()> realNameNeeded{800601};
inline constexpr Push<void(int32_t hours)> hoursPlayed{800602};  // how long the player has been in the game today
// The game server closes the connection. The error code in the head of the message tells the reason.
inline constexpr Push<void()> gateClosed{heartbeat.id};
