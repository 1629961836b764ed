#include "base/Log.h"
#include "config/ServerConfig.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "login/messages.h"
#include "login/WallowAlert.h"
#include "script/Offer.h"

namespace {

const Refusal wallow(Never, {realNameNeeded, hoursPlayed});

constexpr int32_t unverified = 0, special = 2;  // whose time is limited
constexpr int32_t notTold = -1;                 // whether he has taken the award

// Tells the server who has given his real name, and the player what that means for his time.
class WallowControl : public BaseControl {
public:
    WallowControl() {
        addEvent(Events::s_wallow, [this](int32_t type, int32_t award, std::optional<bool> shows) {
            checkWallow(type, award, shows.value_or(false));
        });
        reply(reportRealName, *this, &WallowControl::stateCame);
        reply(realNameNeeded, [] { session<WallowAlert>().alertText(language(400261)); });
        reply(hoursPlayed, [this](int32_t stage) { warn(stage); });
    }
    void start() override {
        session<UserData>().fangAwardState = notTold;
        checkWallow(ServerConfig::cm, 0, false);
    }

private:
    static bool on(const char* field) { return ServerConfig::cmObj[field].truthy(); }

    void checkWallow(int32_t type, int32_t award, bool shows) {
        const Value& state = ServerConfig::cmObj;
        if (!on("anti_addiction")) return;
        lasatWallowType_ = type;
        alertWallow_ = shows;
        Log::log("fangchenmi:sendType:", type, "award:", award);
        con.Send(reportRealName, WallowReport{type, award, state.i("anti_addiction"), state.i("anti_exp_switch"),
                                              state.i("anti_item_switch"), state.i("anti_tips_switch")});
    }

    void stateCame(const WallowState& state, const Asked<WallowReport>& report) {
        // Whoever has given his name before, or was never told, takes the award now.
        if (session<UserData>().fangAwardState != state.awardState) {
            session<UserData>().fangAwardState = state.awardState;
            SendEvent(Events::updatecm, 1);
        }
        if (report->userType != unverified && report->userType != special) return;
        std::string text = language(report->userType == unverified ? 400269 : 400275);
        if (!std::exchange(isTold_, true)) SendEvent(Events::addallchat, text);
        if (state.seconds > 60) text += language(400282) + DateUtil::getPeriodTimes5(state.seconds);
        if (std::exchange(alertWallow_, false)) session<WallowAlert>().alertText(text, true);
    }

    void warn(int32_t stage) const {
        constexpr int32_t stages = 5, verifiedTexts = 400262, unverifiedTexts = 400270;
        if (stage <= 0) return;
        std::string text;
        if (stage <= stages) text = language((lasatWallowType_ ? verifiedTexts : unverifiedTexts) + stage - 1);
        std::string limits;
        const Value& table = ::table("fangchenmi");
        if (stage == table.i("half_time") && on("anti_exp_switch")) limits += language(400283);
        if (stage == table.i("zero_time")) {
            if (on("anti_exp_switch")) limits += language(400285);
            if (on("anti_item_switch")) limits += language(400284);
        }
        if (!limits.empty()) text += "继续游戏" + limits;
        if (text.empty()) return;
        session<WallowAlert>().alertText(text);
        ChatObjVO line;
        line.cont = text;
        SendEvent(Events::addchat, line);
    }

    int32_t lasatWallowType_ = 0;  // of the last report
    bool alertWallow_ = false;     // the player wants to see the answer
    bool isTold_ = false;
};
const Controller<WallowControl> wallowControl;
const OfferAs reports(
    "ThinginfoControl.checkWallow",
    [](int32_t type, int32_t award, bool shows) { SendEvent(Events::s_wallow, type, award, shows); }, 0, false);

}  // namespace
