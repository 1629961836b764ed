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
    int32_t counted = 0;  // the login since when he is told of his hours
    int32_t asked = 0;    // the day on which he was asked for his real name
};

// Whoever's channel minds how long he plays is told of each hour.
void countHours(Role& role, int32_t login, int32_t hours) {
    constexpr int64_t hour = 3600000;
    role.server.after(hour, role, login, hours, [](Role& role, int32_t login, int32_t hours) {
        constexpr int32_t last = 5;
        if (!role.gate || role.lastLoginTime != login) return;
        role.send(hoursPlayed, hours);
        if (hours < last) countHours(role, login, hours + 1);
    });
}

// Nobody's time is limited here, but who gives his real name gets the award, once.
const OnCommand report(reportRealName, [](Role& role, const WallowReport& report) {
    auto& own = role.get<RealName>();
    if (report.antiAddiction && own.counted != role.lastLoginTime) {
        own.counted = role.lastLoginTime;
        if (!report.userType && role.server.updateDay(own.asked)) role.send(realNameNeeded);
        countHours(role, role.lastLoginTime, 1);
    }
    if (report.userType && report.award && !std::exchange(own.awardTaken, 1))
        role.get<Bag>().reward(table("fangchenmi")["award_item"], table("fangchenmi")["award_num"]);
    return WallowState{0, 0, own.awardTaken};
});

}  // namespace realname
