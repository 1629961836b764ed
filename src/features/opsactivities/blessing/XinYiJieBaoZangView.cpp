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

// Keeps the state of the otherworld's treasure (异界宝藏). The player gets a draw for each sum of ingots that he buys.
struct XinYiJieBaoZangData : BaseControl {
    Otherworld YiJieData;
    // `base` has a row for each button with draws, `count` one for each reward.
    const Value &base = table("yjbaozang")["base"], &count = table("yjbaozang")["count"];
    const std::vector<int32_t> showListCnt = rowIds(base);  // how many draws each button makes

    XinYiJieBaoZangData() {
        addEvent(Events::activitiesRenewed, &XinYiJieBaoZangData::start);  // the player may have bought ingots
        reply({Events::send_yijiebaoznag_award, Events::send_yijiebaoznag_dui}, [this] { start(); });
        reply(Events::send_yijiebaozang_info, [this](const Otherworld& state) {
            YiJieData = state;
            SendEvent(Events::up_yijiebaozanginfo);
            renewDots();
        });
    }
    void start() override { con.Send(Events::send_yijiebaozang_info); }

    // The row of the button with the fewest draws has the price of a draw, that of the button with the most draws says
    // after how many draws the grand prize is certain.
    const Value& firstRow() const { return base[showListCnt.empty() ? 0 : showListCnt.front()]; }
    const Value& lastRow() const { return base[showListCnt.empty() ? 0 : showListCnt.back()]; }
    int32_t price() const { return std::max(1, firstRow().i("recharge")); }
    int32_t drawsLeft() const { return std::max(0, YiJieData.chongzhi / price() - YiJieData.cjnums); }
    int32_t ingotsToNextDraw() const { return price() - YiJieData.chongzhi % price(); }
    int32_t drawsToGrandPrize() const {
        int32_t drawsPerGrandPrize = std::max(1, lastRow().i("big_count"));
        return drawsPerGrandPrize - YiJieData.bdnums % drawsPerGrandPrize;
    }

    // Whether the player has claimed the reward for this number of draws.
    bool isduiOver(int32_t neededDraws) const {
        return findIn(YiJieData.duilist, neededDraws, &Otherworld::Taken::dnum);
    }
    ActivityUtil::State stateOf(int32_t neededDraws) const {
        if (isduiOver(neededDraws)) return ActivityUtil::Done;
        return YiJieData.qfnums >= neededDraws ? ActivityUtil::Claimable : ActivityUtil::Unreached;
    }
    // The rewards that the player gets when he has drawn often enough.
    std::vector<DrawReward> rewards() const {
        std::vector<DrawReward> rewards;
        for (int32_t neededDraws : rowIds(count)) {
            const Value& row = count[neededDraws];
            DrawReward reward{.cid = row["award_item"][0].i(), .count = row["award_num"][0].i(1), .action = "领取"};
            reward.id = neededDraws;
            reward.take = [](int32_t id) { SendEvent(Events::send_yijiebaoznag_dui, id); };
            reward.needs = "累计抽取" + std::to_string(neededDraws) + "次";
            int32_t worth = row.i("tequan");
            if (worth) reward.progress = "价值" + std::to_string(worth) + "元宝";
            reward.state = stateOf(neededDraws);
            rewards.push_back(reward);
        }
        return rewards;
    }
    // Whether the player can claim a reward, and whether he can claim one or draw.
    bool isduiBoo() const { return isAnyDue(rewards()); }
    bool isYijieBoo() const { return isduiBoo() || (!showListCnt.empty() && drawsLeft() >= showListCnt.front()); }
};
XinYiJieBaoZangData& otherworld() { return session<XinYiJieBaoZangData>(); }

// The page of the otherworld's treasure.
class XinYiJieBaoZangView : public DrawPage {
public:
    XinYiJieBaoZangView() : DrawPage(XinHuoDongGanS::YiJieBaoId, false) {
        const Value& row = otherworld().firstRow();
        auto& grandPrizes = treasuresBox.add<BaseBoxpanel>(3, 1, SlotLook{.offx = 24});
        auto& prizes = prizesBox.add<BaseBoxpanel>(6, 3, SlotLook{.offx = 8, .offy = 8, .showsEmpty = true});
        setAwaditem(grandPrizes, row["big_item"], row["big_num"], false);
        setAwaditem(prizes, row["show_item"], {}, false);
        prizesBox.setPosition(20, 150);
        prizesBox.scale(.8);
        addEvent(Events::up_yijiebaozanginfo, &XinYiJieBaoZangView::updateState);
    }
    void setDate(int32_t hid, int32_t ptype) override {
        DrawPage::setDate(hid, ptype);
        if (int64_t left = activityLeft(hid)) periodLabel.text("剩余时间 " + DateUtil::getPeriodTimes_b(left));
    }

private:
    void ask() const override { SendEvent(Events::send_yijiebaozang_info); }
    void build() override {
        const XinYiJieBaoZangData& data = otherworld();
        auto number = [](int32_t count) { return std::to_string(count); };
        showFacts({"可抽" + number(data.drawsLeft()) + "次", "再充值" + number(data.ingotsToNextDraw()) + "元宝可抽1次",
                   "累计抽取" + number(data.YiJieData.qfnums) + "次",
                   "再抽" + number(data.drawsToGrandPrize()) + "次必得大奖"});
        std::vector<DrawButton> buttons;
        for (int32_t draws : data.showListCnt)
            buttons.push_back({"抽" + number(draws) + "次", "", data.drawsLeft() >= draws});
        showButtons(buttons);
        showDrawRewards(rewardList, data.rewards());
    }
    void draw(size_t button) override {
        int32_t draws = otherworld().showListCnt[button];
        if (otherworld().drawsLeft() < draws) return Alert("抽取次数不足，充值可获得次数");
        SendEvent(Events::send_yijiebaoznag_award, draws);
    }
};

const Controller<XinYiJieBaoZangData> treasureData;
const ActivityKind<XinYiJieBaoZangView> xinYiJieBaoZangView(68);
const ActivityRule treasureRule(XinHuoDongGanS::YiJieBaoId, [] { return otherworld().isYijieBoo(); });
const OfferAs onBlackboard("GlobalVar.YiJieData", Told{[] {
                               ScriptValue record = toScript(otherworld().YiJieData);
                               record.object()->set("alljilurr", toScript(recordsOf(XinHuoDongGanS::YiJieBaoId)));
                               return record;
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
