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

enum { askToBuy = 215433, limited, unlimited, over, tooMany = 215438, boughtShares = 215472 };

const Value& awardOf(int32_t day) { return table("lucky_award")[day]; }

// At first each player may buy only so many shares. In the evening they are drawn.
enum Phase { Limited, Unlimited, Over };
Phase phaseOf(const Value& award) {
    int32_t now = DateUtil::getfenZhong();
    if (now >= DateUtil::getTimeMint(award.i("open_time"))) return Over;
    return now >= DateUtil::getTimeMint(award.i("limit_time")) ? Unlimited : Limited;
}
std::string clock(const Value& award, const char* when) { return DateUtil::getShijianTime(award.i(when)); }

struct Shares : BaseControl {
    std::optional<XinHaoLiVo> HaoLiObj;  // nothing until the server has told

    Shares() {
        reply(askLottery, [this](const XinHaoLiVo& now) {
            HaoLiObj = now;
            changed(Events::return_yunhaoli_info);
        });
        reply(Events::send_yunhaoli_award, [this] {
            if (!HaoLiObj) HaoLiObj.emplace();
            ++HaoLiObj->allnum;
            ++HaoLiObj->mynum;
            changed(Events::return_yunhaoli_award);
            start();  // he is among the buyers now
        });
    }
    void start() override { con.Send(askLottery); }
    // Dots of both windows that show it follow.
    static void changed(EventOf<> event) {
        tellHosts(event, {XinHuoDongGanS::YunGouHaoLiId});
        SendEvent(Events::return_xinhuodonglist);
    }

    bool mayBuy(const Value& award) const {
        return phaseOf(award) != Limited || HaoLiObj->mynum < award.i("limit_num");
    }
    bool isWorthALook(int32_t day) const {
        const Value& award = awardOf(day);
        return HaoLiObj && !award.isNull() && phaseOf(award) != Over && HaoLiObj->allnum < award.i("buy_max") &&
               mayBuy(award) && MoneyUtil::haveyb(award.i("buy_gold"), Silently);
    }
};
Shares& shares() { return session<Shares>(); }

// Everybody buys shares of one prize, and in the evening one of them wins it.
class XinYunGouHaoLiView : public HostedPage<yungouhaoliUI> {
public:
    XinYunGouHaoLiView() {
        click(btn_goumai, [this] { MoneyTishi({buying, operation_}); });
        click(btn_kj, [] { showBuyers(); });
        addEvent({Events::return_yunhaoli_info, Events::return_yunhaoli_award}, [this] { build(); });
        follow(*this, [this] { return phaseOf(awardOf(day())); }).tell([this](Phase) { build(); });
    }
    void addedToStage() override { shares().start(); }

private:
    void build() override {
        const Value& award = awardOf(day());
        if (!shares().HaoLiObj || award.isNull()) return;
        const XinHaoLiVo& now = *shares().HaoLiObj;
        setAwaditem(grandPrize_, award["end_item"], award["end_num"]);
        setAwaditem(prizes_, award["award_item"], award["award_num"]);
        winners_.text(award.s("open_award"));
        lab_yigoumai.fillIn(now.mynum);
        yuanbao.text(award.s("buy_gold"));
        shengyutime1.fillIn(clock(award, "open_time"));
        lab_xiangou.text(sharesRule(award));
        int32_t most = std::max(1, award.i("buy_max"));
        lab_quanfu.text(share(now.allnum, most));
        Tween::to(bar_quanfu, .3, {.value = std::min(1., double(now.allnum) / most)});
    }
    static std::string sharesRule(const Value& award) {
        Phase phase = phaseOf(award);
        if (phase == Limited) return language(limited, award.i("limit_num"), clock(award, "limit_time"));
        return language(phase == Over ? over : unlimited);
    }
    static void showBuyers() {
        if (!shares().HaoLiObj) return;
        std::vector<std::string> lines;
        for (const std::string& name : shares().HaoLiObj->listrr)
            lines.push_back(XinYunGouHaoLiJiLuView::lineOf(name, language(boughtShares)));
        session<XinYunGouHaoLiJiLuView>().setData("购买记录", lines);
    }
    static Asking buying(int32_t operation) {
        const Value& award = awardOf(dayOf(operation));
        if (!shares().HaoLiObj || award.isNull() || phaseOf(award) == Over) {
            alertLanguage(over);
            return Asking();
        }
        if (!shares().mayBuy(award)) {
            Alert(language(tooMany, clock(award, "limit_time")));
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, award.i("buy_gold")}, language(askToBuy), Events::send_yunhaoli_award);
    }

    BaseBoxpanel& grandPrize_ = addOver<BaseBoxpanel>(item1, 1, 1, SlotLook{.showsEmpty = true});
    BaseBoxpanel& prizes_ = addOver<BaseBoxpanel>(item0, 5, 1);
    ClipText& winners_ = addOver<ClipText>(clip_zulin, clip_zulin.skin(), 1, 11);
};

const Controller<Shares> sharesControl;
const ActivityTab<XinYunGouHaoLiView> sharesTab(ActivityVO::Shares, [](const ActivityVO& activity) {
    return shares().isWorthALook(DateUtil::actDateNum(activity.awardTime, activity.overTime));
});
const ActivityKind<XinYunGouHaoLiView> sharesPage(43);
const ActivityRule sharesRule(XinHuoDongGanS::YunGouHaoLiId,
                              [] { return shares().isWorthALook(DateUtil::kfDayNum() + 1); });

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
    for (const std::string& name : listrr)
        buyers.push(Value::object({{"name", name}, {"str", language(boughtShares)}}));
    return Value::object({{"allnum", allnum}, {"mynum", mynum}, {"listrr", buyers}});
}
