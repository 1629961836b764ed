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

// The values of ServerConfig::cm with which the playing time is limited: the channel doesn't know the player's real
// name, or it protects his account from playing too long.
constexpr int32_t unverified = 0, underProtection = 2;
constexpr int32_t unknownAward = -1;  // the server hasn't said yet whether the player has taken the reward

// Texts.
constexpr int32_t realNameIsNeeded = 400261, nameIsUnknown = 400269, timeIsLimited = 400275, timeLeft = 400282;
constexpr int32_t halfExp = 400283, noItems = 400284, noExp = 400285;
// The texts for a player who has been in the game for one hour. The texts for the following hours have the next
// numbers. `firstHourUnverified` is for players whose real name the channel doesn't know.
constexpr int32_t firstHour = 400262, firstHourUnverified = 400270;
constexpr int32_t hoursWithText = 5;

// Tells the server whether the channel knows the player's real name, and tells the player how long he may play.
class WallowControl : public BaseControl {
public:
    WallowControl() {
        addEvent(Events::s_wallow, [this](int32_t type, int32_t award, std::optional<bool> shows) {
            checkWallow(type, award, shows.value_or(false));
        });
        reply(reportRealName, *this, &WallowControl::stateCame);
        reply(realNameNeeded, [] { session<WallowAlert>().alertText(language(realNameIsNeeded)); });
        reply(hoursPlayed, [this](int32_t hours) { warn(hours); });
    }
    void start() override {
        session<UserData>().fangAwardState = unknownAward;
        checkWallow(ServerConfig::cm, 0, false);
    }

private:
    // Whether the channel uses one of the rules that limit the playing time.
    static bool isRuleOn(const char* rule) { return ServerConfig::cmObj[rule].truthy(); }

    // Reports to the server what the channel knows. For the parameters see the event `s_wallow`.
    void checkWallow(int32_t type, int32_t award, bool showsAnswer) {
        const Value& state = ServerConfig::cmObj;
        if (!isRuleOn("anti_addiction")) return;
        lasatWallowType_ = type;
        alertWallow_ = showsAnswer;
        Log::log("fangchenmi:sendType:", type, "award:", award);
        con.Send(reportRealName, WallowReport{type, award, state.i("anti_addiction"), state.i("anti_exp_switch"),
                                              state.i("anti_item_switch"), state.i("anti_tips_switch")});
    }

    // The server has answered whether the player has taken the reward, and how long he may still play. The chat says
    // once per session that his time is limited.
    void stateCame(const WallowState& state, const Asked<WallowReport>& report) {
        int32_t& awardState = session<UserData>().fangAwardState;
        if (awardState != state.awardState) {
            awardState = state.awardState;
            SendEvent(Events::updatecm, 1);
        }
        bool isLimited = report->userType == unverified || report->userType == underProtection;
        if (!isLimited) return;
        std::string text = language(report->userType == unverified ? nameIsUnknown : timeIsLimited);
        if (!isInChat_) {
            isInChat_ = true;
            SendEvent(Events::addallchat, text);
        }
        constexpr int32_t minute = 60;  // seconds
        if (state.seconds > minute) text += language(timeLeft) + DateUtil::getPeriodTimes5(state.seconds);
        bool isAsked = alertWallow_;
        alertWallow_ = false;
        if (isAsked) session<WallowAlert>().alertText(text, true);
    }

    // Returns what the player loses if he goes on playing after this number of hours, or "".
    static std::string limitsAfter(int32_t hours) {
        const Value& rules = table("fangchenmi");
        std::string limits;
        if (hours == rules.i("half_time") && isRuleOn("anti_exp_switch")) limits += language(halfExp);
        if (hours == rules.i("zero_time")) {
            if (isRuleOn("anti_exp_switch")) limits += language(noExp);
            if (isRuleOn("anti_item_switch")) limits += language(noItems);
        }
        return limits;
    }

    // Tells the player in a message and in the chat how many hours he has been in the game today.
    void warn(int32_t hours) const {
        if (hours <= 0) return;
        std::string text;
        int32_t firstText = lasatWallowType_ == unverified ? firstHourUnverified : firstHour;
        if (hours <= hoursWithText) text = language(firstText + hours - 1);
        std::string limits = limitsAfter(hours);
        if (!limits.empty()) text += "继续游戏" + limits;
        if (text.empty()) return;
        session<WallowAlert>().alertText(text);
        ChatObjVO line;
        line.cont = text;
        SendEvent(Events::addchat, line);
    }

    int32_t lasatWallowType_ = 0;  // the value of ServerConfig::cm in the last report to the server
    bool alertWallow_ = false;     // the player wants to see the answer to it
    bool isInChat_ = false;        // the chat has said that his time is limited
};
const Controller<WallowControl> wallowControl;
const OfferAs reports(
    "ThinginfoControl.checkWallow",
    [](int32_t type, int32_t award, bool shows) { SendEvent(Events::s_wallow, type, award, shows); }, 0, false);

}  // namespace
