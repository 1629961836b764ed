#include "features/draws/wheel/events.h"
#include "features/draws/wheel/messages.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Offers.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/checkPrivilege.h"
#include "screens/panels/events.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/RunningLight.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "yuanbaozhuanpanUI.h"

namespace {

const Refusal wheelNews(Silent, {wheelWasTurned});

using All = XinHuoDongGanS;

enum Row : int32_t { Draw, Withdraw };  // the rows of the activity
constexpr int32_t noTicketsText = 10211, nothingToWithdrawText = 215302;

// The row with the price of a draw and the amounts of ingots.
Value wheel() {
    auto rows = session<All>().getOtherHDArr(All::ybZhuan);
    return rows.empty() ? Value() : rows[0].row;
}
int64_t tickets() { return heldOf(wheel().i("get_condition1")); }
// The ingots that the player has won and not withdrawn yet.
int32_t pool() { return session<All>().special(All::IngotPool); }

// A cell with an amount of ingots.
struct Items : yuanbaozhuanpan_listUI {
    ClipText& number = add<ClipText>();

    Items() {
        amountClip.removeSelf();
        number.scale(.8);
        number.align("center");
        number.clipWidth(width() / .8);
        number.setPosition(0, amountClip.y());
    }
};

// Shows a number in single digits, which run through all figures for a moment.
class ShuZiZhongGun : public Owner {
public:
    void setNumLength(const std::vector<Clip*>& clips) {
        digits_.clear();
        for (Clip* clip : clips)
            if (clip) digits_.push_back({std::static_pointer_cast<Clip>(clip->shared_from_this())});
    }
    // Digits that become 0 run only with `zerosRun`.
    void setGunNum(const std::vector<int32_t>& figures, double seconds, bool zerosRun) {
        for (size_t i = 0; i < std::min(digits_.size(), figures.size()); ++i) {
            digits_[i].figure = figures[i];
            digits_[i].isRunning = figures[i] > 0 || zerosRun;
        }
        stepsLeft_ = static_cast<int>(std::clamp(seconds, 0., 10.) * 1000 / stepTime);
        doLoop(stepTime, &ShuZiZhongGun::step);
        step();
    }

private:
    void step() {
        bool isLast = stepsLeft_ <= 0;
        --stepsLeft_;
        if (isLast) clearTimer(&ShuZiZhongGun::step);
        for (const Digit& digit : digits_) {
            auto clip = digit.clip.lock();
            if (!clip) continue;
            bool runsOn = !isLast && digit.isRunning;
            clip->index(runsOn ? (clip->index() + 1) % 10 : digit.figure);
        }
    }

    static constexpr int stepTime = 33;  // milliseconds
    struct Digit {
        std::weak_ptr<Clip> clip;
        int32_t figure = 0;
        bool isRunning = false;
    };
    std::vector<Digit> digits_;
    int stepsLeft_ = 0;
};
const Offer<&ShuZiZhongGun::setNumLength> digitClips;
const OfferAs runDigits(
    "ShuZiZhongGun.setGunNum",
    [](std::vector<int32_t> figures, double seconds, bool zerosRun) {
        session<ShuZiZhongGun>().setGunNum(figures, seconds, zerosRun);
    },
    .1, false);

// The window of the ingot wheel (元宝转盘). For a ticket a light draws one of twenty amounts of ingots. The won ingots
// are collected in a pool, from which the player withdraws them all at once.
class XinYuanBaoZhuan : public yuanbaozhuanpanUI {
public:
    XinYuanBaoZhuan() {
        for (yuanbaozhuanpan_listUI* view : cellView) {
            cells_.push_back(&addOver<Items>(*view));
            light_.addCell(*cells_.back());
        }
        addChild(lightImage);  // above the cells
        light_.activity = All::ybZhuan;
        light_.stopHandler(then(&XinYuanBaoZhuan::collect));
        click(drawButton, &XinYuanBaoZhuan::draw);
        click(withdrawButton, &XinYuanBaoZhuan::withdraw);
        addLinks();
        addEvent(Events::ybzhuangpan_award, [this](int32_t cell) {  // the server has drawn this cell
            light_.won(cell);
            renew();
        });
        addEvent(Events::return_zhuanpan, [this](int32_t, int32_t row, bool) {
            if (row == Draw) light_.answered();
        });
        // The player can also get tickets in other windows. After a lost connection the pool may have changed.
        redrawOn({Events::eqdata_update, Events::return_xinhuodonglist, Events::return_zhuanpan},
                 &XinYuanBaoZhuan::renew);
    }
    void opened() override {
        Value amounts = wheel()["award_num"];
        for (size_t i = 0; i < cells_.size(); ++i) cells_[i]->number.text(amounts[static_cast<int>(i)].s());
        withdrawRuleLabel.text(fillIn("特权{0}级可提取", {wheel().s("special_condition")}));
        renew();
    }
    void close(const std::string& type = {}) override {
        yuanbaozhuanpanUI::close(type);
        light_.cancel();
    }

    // Scripts set the five digits of the pool.
    void isAward(int32_t a, int32_t b, int32_t c, int32_t d, int32_t e) { runTo({a, b, c, d, e}, .2); }

private:
    void addLinks() {
        addLink(firstRechargeButton, "xinshouchong", 0, "xinshouchong");
        addLink(offersButton, "fuli", 1);
        addLink(fundButton, "czjijin", 0, "czjijin");
        addLink(privilegesButton, "quanli");
        addLink(shieldButton, "juese", 2);
        addLink(treasureHuntButton, "baozang");
        addLink(artifactsButton, "fuli", 1, "shengqizulin", All::shenqiZuLinId);
        addLink(shopButton, "new_shangcheng");
    }
    // A button for another way to get tickets, which opens a tab of a panel. With `entrance` it works only while the
    // main screen has the button with this key.
    void addLink(Button& button, const char* panel, int tab = 0, const char* entrance = nullptr, int32_t activity = 0) {
        click(button, [panel, entrance, tab, activity] {
            if (entrance && !Running::isOn(entrance)) return AlertCode(Texts::notYetOpen);
            MenuParams request{panel, tab, MenuParams::OPEN};
            if (activity) request.tag = ActivityTag{activity};
            UIopenManager::Open(request);
        });
    }
    void draw() {
        if (light_.isRunning()) return;
        bool hasTickets = tickets() >= wheel().i("get_condition1_num");
        if (hasTickets) return light_.start({All::sendDatas, All::ybZhuan, Draw, All::IngotWheel});
        alertLanguage(noTicketsText);
        session<KuaiSuGouMaiView>().showKuaiJie("zhuanpan");
    }
    void withdraw() {
        if (!checkPrivilege(wheel().i("special_condition"))) return;
        const XinHuoDong* state = session<All>().getAwartdBySounInd(All::ybZhuan);
        bool canWithdraw = state && state->stateOf(Withdraw) == XinHuoDong::Claimable;
        if (!canWithdraw) return alertLanguage(nothingToWithdrawText);
        All::sendDatas(All::ybZhuan, Withdraw, All::IngotWheel);
    }
    // Lets an ingot fly from the cell with the prize into the pool.
    void collect(int cell) {
        if (cell < 0) return renew();
        ToolFlyUtlis::flyImgBuySkin("png.comp.yuanbao", StageObj::toUI(cells_[cell]->devicePlace(32, 10)),
                                    StageObj::toUI(poolDigit3.devicePlace(0, 0)), then(&XinYuanBaoZhuan::showNewPool));
    }
    void showTickets() {
        ticketsLabel.text(std::to_string(tickets()));
        ObjFilterUtil::showEffect(drawButton, tickets() > 0);
    }
    // The digits run for some seconds before they show the new pool.
    void showPool(double seconds = 0) {
        constexpr int32_t mostShown = 99999;
        std::vector<int32_t> figures(poolDigit.size());
        int32_t rest = std::min(pool(), mostShown);
        for (size_t i = figures.size(); i-- > 0; rest /= 10) figures[i] = rest % 10;
        runTo(figures, seconds);
        ObjFilterUtil::showEffect(withdrawButton, pool() > 0);
    }
    void showNewPool() { showPool(.2); }
    void runTo(const std::vector<int32_t>& figures, double seconds) {
        session<ShuZiZhongGun>().setNumLength({poolDigit.begin(), poolDigit.end()});
        session<ShuZiZhongGun>().setGunNum(figures, seconds, false);
    }
    void renew() {
        if (Offers::YBzhuanOver()) return close();
        showTickets();
        if (!light_.isRunning()) showPool();
    }

    std::vector<Items*> cells_;
    RunningLight light_{lightImage, {.fast = 35, .slow = 50, .least = 10, .ask = 5}};
};

// Keeps the pool.
struct XinYBZhuanControl : BaseControl {
    XinYBZhuanControl() {
        reply(wheelWasTurned, [](const WheelDrawn& drawn) {
            session<All>().teshu[All::IngotPool] = drawn.pool;
            SendEvent(Events::ybzhuangpan_award, drawn.cell);
        });
        addEvent(Events::return_zhuanpan, [](int32_t, int32_t row, bool) {
            if (row == Withdraw) session<All>().teshu[All::IngotPool] = 0;
        });
    }
};

const Controller<XinYBZhuanControl> xinYBZhuanControl;
const Registered<XinYuanBaoZhuan> zhuanpan("zhuanpan");
const Offer<&XinYuanBaoZhuan::isAward> setPool;
const OpenRule wheelOpens("zhuanpan", [] {
    if (Offers::YBzhuanOver()) alertLanguage(Texts::notYetOpen);
    return !Offers::YBzhuanOver();
});

}  // namespace
