// Real names and playing hours. Some publishers want to limit the hours of minors: their clients are told how long the
// player has played, and a player who registers his real name gets a reward.
#include "Bag.h"
#include "gamedata/Definitions.h"
#include "login/messages.h"
#include "OnCommand.h"
#include "Server.h"

namespace realname {

using namespace demo;

struct RealName {
    static constexpr const char* saved = "realname";
    template <class S> void body(S& s) { s(awardTaken); }
    int32_t awardTaken = 0;
    int32_t countedLogin = 0;  // the time of the login for which playing hours are counted
    int32_t askedOnDay = 0;    // when the player was last asked for his real name
};

// Tells the client after each of the first five hours of a login how long the player has played.
void countHours(Role& role, int32_t login, int32_t hours) {
    constexpr int64_t hour = 3'600'000;  // milliseconds
    role.server.after(hour, role, login, hours, [](Role& role, int32_t login, int32_t hours) {
        constexpr int32_t lastHour = 5;
        bool isSameLogin = role.gate && role.lastLoginTime == login;
        if (!isSameLogin) return;
        role.send(hoursPlayed, hours);
        if (hours < lastHour) countHours(role, login, hours + 1);
    });
}

// Answers whether the player's time is limited, which it never is on this server. A player who has registered his real
// name gets the reward for it once.
const OnCommand report(reportRealName, [](Role& role, const WallowReport& report) {
    bool isRegistered = report.userType;
    auto& realName = role.get<RealName>();
    if (report.antiAddiction && realName.countedLogin != role.lastLoginTime) {
        realName.countedLogin = role.lastLoginTime;
        if (!isRegistered && role.server.updateDay(realName.askedOnDay)) role.send(realNameNeeded);
        countHours(role, role.lastLoginTime, 1);
    }
    if (isRegistered && report.award && !realName.awardTaken) {
        realName.awardTaken = 1;
        const Value& award = table("fangchenmi");
        role.get<Bag>().reward(award["award_item"], award["award_num"]);
    }
    return WallowState{0, 0, realName.awardTaken};
});

}  // namespace realname
