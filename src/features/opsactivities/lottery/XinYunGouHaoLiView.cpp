#include "features/opsactivities/lottery/events.h"
#include "features/opsactivities/lottery/messages.h"
#include "features/opsactivities/lottery/XinYunGouHaoLiJiLuView.h"
#include "features/opsactivities/window/HostedPage.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/XinHuoDongGanS.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/panels/events.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/Tween.h"
#include "yungouhaoliUI.h"

namespace {

const Refusal lottery(Silent, {askLottery});

enum : int32_t {
    askToBuy = 215433,
    limitedText,
    unlimitedText,
    overText,
    limitReachedText = 215438,
    boughtText = 215472
};

// The row of the table for a day of the activity: the prizes, the price of a share, and the times of the day.
const Value& awardOf(int32_t day) { return table("lucky_award")[day]; }

// In the first hours of a day each player can buy only a limited number of shares. The prize is drawn in the evening.
enum Phase { Limited, Unlimited, Over };
Phase phaseOf(const Value& award) {
    int32_t minuteOfDay = DateUtil::getfenZhong();
    if (minuteOfDay >= DateUtil::getTimeMint(award.i("open_time"))) return Over;
    return minuteOfDay >= DateUtil::getTimeMint(award.i("limit_time")) ? Unlimited : Limited;
}
// A time of the day as a text. `column` is "open_time" or "limit_time".
std::string clock(const Value& award, const char* column) { return DateUtil::getShijianTime(award.i(column)); }

// Keeps the number of sold shares.
struct Shares : BaseControl {
    std::optional<XinHaoLiVo> HaoLiObj;  // nothing until the server has answered

    Shares() {
        reply(askLottery, [this](const XinHaoLiVo& state) {
            HaoLiObj = state;
            reportChange(Events::return_yunhaoli_info);
        });
        reply(Events::send_yunhaoli_award, [this] {  // the player has bought a share
            if (!HaoLiObj) HaoLiObj.emplace();
            ++HaoLiObj->allnum;
            ++HaoLiObj->mynum;
            reportChange(Events::return_yunhaoli_award);
            start();  // the list of buyers has changed
        });
    }
    void start() override { con.Send(askLottery); }
    // Tells both windows that can show the activity, and renews its red dots.
    static void reportChange(EventOf<> event) {
        tellHosts(event, {XinHuoDongGanS::YunGouHaoLiId});
        SendEvent(Events::return_xinhuodonglist);
    }

    bool isBelowLimit(const Value& award) const {
        return phaseOf(award) != Limited || HaoLiObj->mynum < award.i("limit_num");
    }
    // Whether the player can buy a share on this day. Then the activity has a red dot.
    bool canBuy(int32_t day) const {
        const Value& award = awardOf(day);
        if (!HaoLiObj || award.isNull() || phaseOf(award) == Over) return false;
        bool isSoldOut = HaoLiObj->allnum >= award.i("buy_max");
        return !isSoldOut && isBelowLimit(award) && MoneyUtil::haveyb(award.i("buy_gold"), Silently);
    }
};
Shares& shares() { return session<Shares>(); }

// The page on which the players buy shares of one grand prize. In the evening the server draws the winner.
class XinYunGouHaoLiView : public HostedPage<yungouhaoliUI> {
public:
    XinYunGouHaoLiView() {
        click(buyButton, [this] { MoneyTishi({buying, operation_}); });
        click(buyersButton, [] { showBuyers(); });
        addEvent({Events::return_yunhaoli_info, Events::return_yunhaoli_award}, [this] { build(); });
        follow(*this, [this] { return phaseOf(awardOf(day())); }).tell([this](Phase) { build(); });
    }
    void addedToStage() override { shares().start(); }

private:
    // Shows the prizes, the price of a share, and how many shares were sold.
    void build() override {
        const Value& award = awardOf(day());
        if (!shares().HaoLiObj || award.isNull()) return;
        const XinHaoLiVo& sold = *shares().HaoLiObj;
        setAwaditem(grandPrize_, award["end_item"], award["end_num"]);
        setAwaditem(prizes_, award["award_item"], award["award_num"]);
        winners_.text(award.s("open_award"));
        ownSharesLabel.fillIn(sold.mynum);
        priceLabel.text(award.s("buy_gold"));
        drawTimeLabel.fillIn(clock(award, "open_time"));
        limitLabel.text(limitText(award));
        int32_t allShares = std::max(1, award.i("buy_max"));
        soldLabel.text(share(sold.allnum, allShares));
        Tween::to(soldBar, .3, {.value = std::min(1., double(sold.allnum) / allShares)});
    }
    // Says how many shares a player can buy at this time of the day.
    static std::string limitText(const Value& award) {
        Phase phase = phaseOf(award);
        if (phase == Limited) return language(limitedText, award.i("limit_num"), clock(award, "limit_time"));
        return language(phase == Over ? overText : unlimitedText);
    }
    static void showBuyers() {
        if (!shares().HaoLiObj) return;
        std::vector<std::string> lines;
        for (const std::string& name : shares().HaoLiObj->listrr)
            lines.push_back(XinYunGouHaoLiJiLuView::lineOf(name, language(boughtText)));
        session<XinYunGouHaoLiJiLuView>().setData("购买记录", lines);
    }
    // The question before the player buys a share. `operation` is the id of the operator's activity, or 0.
    static Asking buying(int32_t operation) {
        const Value& award = awardOf(dayOf(operation));
        if (!shares().HaoLiObj || award.isNull() || phaseOf(award) == Over) {
            alertLanguage(overText);
            return Asking();
        }
        if (!shares().isBelowLimit(award)) {
            Alert(language(limitReachedText, clock(award, "limit_time")));
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, award.i("buy_gold")}, language(askToBuy), Events::send_yunhaoli_award);
    }

    BaseBoxpanel& grandPrize_ = addOver<BaseBoxpanel>(grandPrizeSlotImage, 1, 1, SlotLook{.showsEmpty = true});
    BaseBoxpanel& prizes_ = addOver<BaseBoxpanel>(prizeSlotImage, 5, 1);
    ClipText& winners_ = addOver<ClipText>(winnersClip, winnersClip.skin(), 1, 11);  // the number of winners
};

const Controller<Shares> sharesControl;
const ActivityTab<XinYunGouHaoLiView> sharesTab(ActivityVO::Shares, [](const ActivityVO& activity) {
    return shares().canBuy(DateUtil::actDateNum(activity.awardTime, activity.overTime));
});
const ActivityKind<XinYunGouHaoLiView> sharesPage(43);
const ActivityRule sharesRule(XinHuoDongGanS::YunGouHaoLiId, [] { return shares().canBuy(DateUtil::kfDayNum() + 1); });

// For scripts.
struct Buyer {
    std::string name, str;
};
const OfferAs showsBuyers("XinYunGouHaoLiJiLuView.setData", [](const std::vector<Buyer>& buyers) {
    std::vector<std::string> lines;
    for (const Buyer& buyer : buyers) lines.push_back(XinYunGouHaoLiJiLuView::lineOf(buyer.name, buyer.str));
    session<XinYunGouHaoLiJiLuView>().setData("购买记录", lines);
});
const ScriptCommand lotteryEvent("send_yunhaoli_info", askLottery);
const ScriptEvent<> hosts[] = {ScriptEvent<>("return_yunhaoli_info2"), ScriptEvent<>("return_yunhaoli_info2_hefu"),
                               ScriptEvent<>("return_yunhaoli_award2"), ScriptEvent<>("return_yunhaoli_award2_hefu")};
const Offer<&Shares::HaoLiObj> onBlackboard("GlobalVar");

}  // namespace

Value XinHaoLiVo::make() const {
    Value buyers = Value::list();
    for (const std::string& name : listrr) buyers.push(Value::object({{"name", name}, {"str", language(boughtText)}}));
    return Value::object({{"allnum", allnum}, {"mynum", mynum}, {"listrr", buyers}});
}
