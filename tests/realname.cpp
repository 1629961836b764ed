#include "config/ServerConfig.h"
#include "fangchenmi1UI.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "login/events.h"
#include "login/WallowAlert.h"

namespace {

// The notice that tells players without a verified identity how long they may play.
struct PackageRealName : Kit {
    ~PackageRealName() override {
        ServerConfig::cm = 0;
        ServerConfig::cmObj = {};
    }
};

// The button of the notice leads to the verification, claims the reward for it, or only closes the notice.
TEST_F(PackageRealName, TheNoticeOffersWhatThePlayerCanDo) {
    static int32_t claimed;
    session<UserData>().addEvent(Events::s_wallow, [](int32_t, int32_t award) { claimed += award; });
    struct {
        int32_t type;        // 0 if the player's identity isn't verified
        int32_t gift;        // 1 if there is a reward for the verification
        int32_t awardState;  // 1 if the player has claimed it
        const char* label;   // of the button
        bool stays;          // whether the notice is still open after the tap
        int32_t claims;      // how many rewards a tap on the button claims
    } cases[] = {
        {0, 1, 0, "前往认证", true, 0},   // "verify now"
        {1, 1, 0, "领取奖励", false, 1},  // "claim the reward"
        {2, 1, 1, "我知道了", false, 0},  // "I understand"
        {1, 0, 0, "我知道了", false, 0},
    };
    for (const auto& c : cases) {
        claimed = 0;
        ServerConfig::cm = c.type;
        ServerConfig::cmObj = Value::object({{"gift_qualification", c.gift}});
        session<UserData>().fangAwardState = c.awardState;
        auto& notice = session<WallowAlert>();
        notice.alertText("您今日的游戏时间已满三小时，收益减半，请合理安排时间。");
        until([&] { return notice.isPopup(); });  // the notice opens by itself
        EXPECT_EQ(notice.actionButton.label(), c.label);
        keepPicture("realname_" + std::to_string(&c - cases));
        tap(notice.actionButton);
        EXPECT_EQ(notice.isPopup(), c.stays) << c.label;
        EXPECT_EQ(claimed, c.claims) << c.label;
    }
}

// The window for the verification takes the place of the notice. When it closes, the notice opens again.
TEST_F(PackageRealName, TheNoticeComesBackOnceItsPlaceIsFree) {
    auto& notice = session<WallowAlert>();
    notice.alertText("您的账号尚未通过实名验证，游戏时间将受到限制");
    until([&] { return notice.isPopup(); });
    auto verification = make<fangchenmi1UI>();
    verification->show();
    seconds(1);
    EXPECT_FALSE(notice.isPopup());
    verification->close();
    until([&] { return notice.isPopup(); });
}

}  // namespace
