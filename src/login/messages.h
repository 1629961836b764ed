#pragma once
#include "config/Setting.h"
#include "net/messages.h"
#include "screens/messages.h"

#include <cstdint>
#include <string>
#include <vector>

// From the login to the chosen role's record. Texts of the account go out as the player typed them.

struct LoginRequest {
    std::string user, key, time;
    int32_t isp = 0, vd = 0;
};
struct GateAddress {  // "localhost" stands for the host of the login server
    std::string host;
    int32_t port = 0;
};
inline constexpr Command<GateAddress(LoginRequest)> askForGate{100000};

struct EnterRequest {
    LoginRequest account;
    int32_t platform = 0;  // 1 iPhone, 2 all others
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
    int32_t faction = 0;  // 1 to 3
};
inline constexpr Command<std::vector<RoleVO>(EnterRequest)> enterGate{100001};
inline constexpr Push<void(std::vector<RoleVO>)> roleListCame{500005};  // as after enterGate

struct SceneLineVO {   // who serves which scene
    int32_t line = 0;  // 0 serves those that have no entry of their own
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
inline constexpr Push<void(EnteredUser)> userEntered{800099};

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
    std::string familyName;  // with its level only where there is a family
    int32_t familyLvl = 0;
    int32_t vip = 0, NeiGong = 0, maxNeiGongMP = 0, dartState = 0, hook = 0, zhandou = 0, crime = 0, resvenum = 0;
    int32_t worldLevel = 0;
    std::vector<int32_t> tilte;
    int32_t tequanLvl = 0, cttime = 0;
    std::string leastVersion, leastVersionIphone;  // older clients may not go on
    std::vector<int32_t> funArr;                   // classes, the first one from the start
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

struct WallowReport {  // whether the player has given his real name, and what his channel limits
    int32_t userType = 0, award = 0, antiAddiction = 0, expSwitch = 0, itemSwitch = 0, tipsSwitch = 0;
};
struct WallowState {
    int32_t reserved = 0;
    int32_t seconds = 0;     // that he may still play today
    int32_t awardState = 0;  // 0 not taken yet
};
inline constexpr Command<WallowState(WallowReport)> reportRealName{100019};

inline constexpr Command<void(int32_t index)> removeRole{100003};
inline constexpr Command<void(SettingsUpdate)> saveSettings{100007};
inline constexpr Command<SettingsReply()> askSettings{100008};
inline constexpr Command<void(int32_t line)> chooseLine{100014};
inline constexpr Push<void()> realNameNeeded{800601};
inline constexpr Push<void(int32_t stage)> hoursPlayed{800602};
inline constexpr Push<void()> gateClosed{heartbeat.id};  // its error code says why
