#include "base/lists.h"
#include "features/opsactivities/blessing/DrawPage.h"
#include "features/opsactivities/blessing/events.h"
#include "gamedata/rowIds.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/ActivityMenu.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

namespace {

const Refusal otherworldState(Silent, {Events::send_yijiebaozang_info});

// Each so many ingots that the player buys bring him a draw.
struct XinYiJieBaoZangData : BaseControl {
    Otherworld YiJieData;
    const Value &base = table("yjbaozang")["base"], &count = table("yjbaozang")["count"];
    const std::vector<int32_t> showListCnt = rowIds(base);  // how many draws each button makes

    XinYiJieBaoZangData() {
        addEvent(Events::activitiesRenewed, &XinYiJieBaoZangData::start);  // he may have bought ingots
        reply({Events::send_yijiebaoznag_award, Events::send_yijiebaoznag_dui}, [this] { start(); });
        reply(Events::send_yijiebaozang_info, [this](const Otherworld& now) {
            YiJieData = now;
            SendEvent(Events::up_yijiebaozanginfo);
            drawsChanged();
        });
    }
    void start() override { con.Send(Events::send_yijiebaozang_info); }

    // The row of one draw says what a draw costs, and that of the most draws when the grand prize is certain.
    const Value& one() const { return base[showListCnt.empty() ? 0 : showListCnt.front()]; }
    int32_t price() const { return std::max(1, one().i("recharge")); }
    int32_t draws() const { return std::max(0, YiJieData.chongzhi / price() - YiJieData.cjnums); }
    int32_t ingotsToNext() const { return price() - YiJieData.chongzhi % price(); }
    int32_t drawsToGrandPrize() const {
        int32_t certain = std::max(1, base[showListCnt.empty() ? 0 : showListCnt.back()].i("big_count"));
        return certain - YiJieData.bdnums % certain;
    }
    bool isduiOver(int32_t needs) const { return findIn(YiJieData.duilist, needs, &Otherworld::Taken::dnum); }
    std::vector<DrawReward> rewards() const {
        std::vector<DrawReward> rewards;
        for (int32_t needs : rowIds(count)) {
            auto state = isduiOver(needs)            ? ActivityUtil::Done
                         : YiJieData.qfnums >= needs ? ActivityUtil::Claimable
                                                     : ActivityUtil::Unreached;
            const Value& row = count[needs];
            int32_t worth = row.i("tequan");
            rewards.push_back({row["award_item"][0].i(), row["award_num"][0].i(1),
                               "累计抽取" + std::to_string(needs) + "次",
                               worth ? "价值" + std::to_string(worth) + "元宝" : "", "领取", state, needs,
                               [](int32_t id) { SendEvent(Events::send_yijiebaoznag_dui, id); }});
        }
        return rewards;
    }
    bool isduiBoo() const { return isAnyDue(rewards()); }
    bool isYijieBoo() const { return isduiBoo() || (!showListCnt.empty() && draws() >= showListCnt.front()); }
};
XinYiJieBaoZangData& otherworld() { return session<XinYiJieBaoZangData>(); }

class XinYiJieBaoZangView : public DrawPage {
public:
    XinYiJieBaoZangView() : DrawPage(XinHuoDongGanS::YiJieBaoId, false) {
        const Value& prizes = otherworld().one();
        list_dbjiangli.setPosition(20, 150);
        list_dbjiangli.scale(.8);
        setAwaditem(list_dajiang.add<BaseBoxpanel>(3, 1, SlotLook{.offx = 24}), prizes["big_item"], prizes["big_num"],
                    false);
        setAwaditem(list_dbjiangli.add<BaseBoxpanel>(6, 3, SlotLook{.offx = 8, .offy = 8, .showsEmpty = true}),
                    prizes["show_item"], {}, false);
        addEvent(Events::up_yijiebaozanginfo, &XinYiJieBaoZangView::stateCame);
    }
    void setDate(int32_t hid, int32_t ptype) override {
        DrawPage::setDate(hid, ptype);
        if (int64_t left = activityLeft(hid)) time.text("剩余时间 " + DateUtil::getPeriodTimes_b(left));
    }

private:
    void ask() const override { SendEvent(Events::send_yijiebaozang_info); }
    void build() override {
        const XinYiJieBaoZangData& now = otherworld();
        auto number = [](int32_t count) { return std::to_string(count); };
        showFacts({"可抽" + number(now.draws()) + "次", "再充值" + number(now.ingotsToNext()) + "元宝可抽1次",
                   "累计抽取" + number(now.YiJieData.qfnums) + "次",
                   "再抽" + number(now.drawsToGrandPrize()) + "次必得大奖"});
        std::vector<DrawButton> buttons;
        for (int32_t draws : now.showListCnt)
            buttons.push_back({"抽" + number(draws) + "次", "", now.draws() >= draws});
        showButtons(buttons);
        showDrawRewards(list_leiji, now.rewards());
    }
    void draw(size_t button) override {
        int32_t draws = otherworld().showListCnt[button];
        if (otherworld().draws() < draws) return Alert("抽取次数不足，充值可获得次数");
        SendEvent(Events::send_yijiebaoznag_award, draws);
    }
};

const Controller<XinYiJieBaoZangData> treasureData;
const ActivityKind<XinYiJieBaoZangView> xinYiJieBaoZangView(68);
const ActivityRule rule(XinHuoDongGanS::YiJieBaoId, [] { return otherworld().isYijieBoo(); });
const OfferAs onBlackboard("GlobalVar.YiJieData", Told{[] {
                               ScriptValue told = toScript(otherworld().YiJieData);
                               told.object()->set("alljilurr", toScript(recordsOf(XinHuoDongGanS::YiJieBaoId)));
                               return told;
                           }});

// For scripts.
const Offer<&XinYiJieBaoZangData::showListCnt, &XinYiJieBaoZangData::isYijieBoo, &XinYiJieBaoZangData::isduiOver,
            &XinYiJieBaoZangData::isduiBoo>
    treasureRules;
const OfferAs treasureRows[] = {
    {"XinYiJieBaoZangData.CntObj", [](int32_t draws) { return otherworld().base[draws]; }},
    {"XinYiJieBaoZangData.DuiLists", Told{[] { return rowIds(otherworld().count); }}},
    {"XinYiJieBaoZangData.DuiObj", [](int32_t needs) { return otherworld().count[needs]; }},
};

}  // namespace

std::vector<DrawReward> treasureRewards() { return otherworld().rewards(); }
