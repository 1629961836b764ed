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

enum Row : int32_t { Draw, Withdraw };
constexpr int32_t wheelType = 8, noTickets = 10211, notYet = 215302;

// What it costs, and what lies on its cells.
Value wheel() {
    auto rows = session<All>().getOtherHDArr(All::ybZhuan);
    return rows.empty() ? Value() : rows[0].row;
}
int64_t tickets() { return heldOf(wheel().i("get_condition1")); }
int32_t pool() { return session<All>().special(All::WheelTurns); }

// An amount of ingots on the ring.
struct Items : yuanbaozhuanpan_listUI {
    ClipText& number = add<ClipText>();

    Items() {
        clip_yuanbao1.removeSelf();
        number.scale(.8);
        number.align("center");
        number.clipWidth(width() / .8);
        number.setPosition(0, clip_yuanbao1.y());
    }
};

// Digits that turn for a moment before they stand. A 0 does so only where it is wanted.
class ShuZiZhongGun : public Owner {
public:
    void setNumLength(const std::vector<Clip*>& clips) {
        digits_.clear();
        for (Clip* clip : clips)
            if (clip) digits_.push_back({std::static_pointer_cast<Clip>(clip->shared_from_this())});
    }
    void setGunNum(const std::vector<int32_t>& shown, double seconds, bool zeros) {
        for (size_t i = 0; i < std::min(digits_.size(), shown.size()); ++i) {
            digits_[i].shown = shown[i];
            digits_[i].turns = shown[i] > 0 || zeros;
        }
        left_ = static_cast<int>(std::clamp(seconds, 0., 10.) * 1000 / step);
        doLoop(step, &ShuZiZhongGun::turn);
        turn();
    }

private:
    void turn() {
        bool isLast = left_-- <= 0;
        if (isLast) clearTimer(&ShuZiZhongGun::turn);
        for (const Digit& digit : digits_)
            if (auto clip = digit.clip.lock())
                clip->index(isLast || !digit.turns ? digit.shown : (clip->index() + 1) % 10);
    }

    static constexpr int step = 33;
    struct Digit {
        std::weak_ptr<Clip> clip;
        int32_t shown = 0;
        bool turns = false;
    };
    std::vector<Digit> digits_;
    int left_ = 0;  // steps
};
const Offer<&ShuZiZhongGun::setNumLength> clipsOfDigits;
const OfferAs turnsDigits(
    "ShuZiZhongGun.setGunNum",
    [](std::vector<int32_t> shown, double seconds, bool zeros) {
        session<ShuZiZhongGun>().setGunNum(shown, seconds, zeros);
    },
    .1, false);

// Tickets turn a light around twenty amounts of ingots. What was won is gathered, and taken out all at once.
class XinYuanBaoZhuan : public yuanbaozhuanpanUI {
public:
    XinYuanBaoZhuan() {
        for (yuanbaozhuanpan_listUI* place : yuanbao_) {
            cells_.push_back(&addOver<Items>(*place));
            light_.addCell(*cells_.back());
        }
        addChild(xuanzhong);
        light_.activity = All::ybZhuan;
        light_.stopHandler(then(&XinYuanBaoZhuan::stopped));
        click(btn_cj, &XinYuanBaoZhuan::draw);
        click(btn_lianzhi2, &XinYuanBaoZhuan::withdraw);
        leads(btn_shouchong, "xinshouchong", 0, "xinshouchong");
        leads(btn_tehui, "fuli", 1);
        leads(btn_jijin, "czjijin", 0, "czjijin");
        leads(btn_tequan, "quanli");
        leads(btn_dunpai, "juese", 2);  // the shield
        leads(btn_tanbao, "baozang");
        leads(btn_lianzhi, "fuli", 1, "shengqizulin", All::shenqiZuLinId);
        leads(but_shop, "new_shangcheng");
        addEvent(Events::ybzhuangpan_award, [this](int32_t cell) {
            light_.won(cell);
            renew();
        });
        addEvent(Events::return_zhuanpan, [this](int32_t, int32_t row, bool) {
            if (row == Draw) light_.answered();
        });
        // Tickets are also bought beside the wheel, and the last link may have swallowed a draw.
        redrawOn({Events::eqdata_update, Events::return_xinhuodonglist, Events::return_zhuanpan},
                 &XinYuanBaoZhuan::renew);
    }
    void opened() override {
        Value amounts = wheel()["award_num"];
        for (size_t i = 0; i < cells_.size(); ++i) cells_[i]->number.text(amounts[static_cast<int>(i)].s());
        lab_tiqu.text(fillIn("特权{0}级可提取", {wheel().s("special_condition")}));
        renew();
    }
    void close(const std::string& type = {}) override {
        yuanbaozhuanpanUI::close(type);
        light_.cancel();
    }

    // The digits of a pool.
    void isAward(int32_t a, int32_t b, int32_t c, int32_t d, int32_t e) { turnTo({a, b, c, d, e}, .2); }

private:
    // Other ways to tickets. Some go nowhere once the entrance of the main screen's bar is closed.
    void leads(Button& button, const char* panel, int tab = 0, const char* entrance = nullptr, int32_t activity = 0) {
        click(button, [panel, entrance, tab, activity] {
            if (entrance && !Running::isOn(entrance)) return AlertCode(Texts::notYetOpen);
            MenuParams wanted{panel, tab, MenuParams::OPEN};
            if (activity) wanted.tag = ActivityTag{activity};
            UIopenManager::Open(wanted);
        });
    }
    void draw() {
        if (light_.isRunning()) return;
        if (tickets() >= wheel().i("get_condition1_num"))
            return light_.start({All::sendDatas, All::ybZhuan, Draw, wheelType});
        alertLanguage(noTickets);
        session<KuaiSuGouMaiView>().showKuaiJie("zhuanpan");
    }
    void withdraw() {
        const XinHuoDong* state = session<All>().getAwartdBySounInd(All::ybZhuan);
        if (!checkPrivilege(wheel().i("special_condition"))) return;
        if (!state || state->stateOf(Withdraw) != XinHuoDong::Claimable) return alertLanguage(notYet);
        All::sendDatas(All::ybZhuan, Withdraw, wheelType);
    }
    void stopped(int cell) {
        if (cell < 0) return renew();
        ToolFlyUtlis::flyImgBuySkin("png.comp.yuanbao", StageObj::toUI(cells_[cell]->devicePlace(32, 10)),
                                    StageObj::toUI(clip_yuanbao3.devicePlace(0, 0)), then(&XinYuanBaoZhuan::roll));
    }
    void showTickets() {
        lab_juan.text(std::to_string(tickets()));
        ObjFilterUtil::showEffect(btn_cj, tickets() > 0);
    }
    void showPool(double turning = 0) {
        std::vector<int32_t> digits(clip_yuanbao.size());
        int32_t left = std::min(pool(), 99999);
        for (size_t i = digits.size(); i-- > 0; left /= 10) digits[i] = left % 10;
        turnTo(digits, turning);
        ObjFilterUtil::showEffect(btn_lianzhi2, pool() > 0);
    }
    void turnTo(const std::vector<int32_t>& digits, double turning) {
        session<ShuZiZhongGun>().setNumLength({clip_yuanbao.begin(), clip_yuanbao.end()});
        session<ShuZiZhongGun>().setGunNum(digits, turning, false);
    }
    void renew() {
        if (Offers::YBzhuanOver()) return close();  // it has ended meanwhile
        showTickets();
        if (!light_.isRunning()) showPool();
    }
    void roll() { showPool(.2); }

    std::vector<Items*> cells_;
    RunningLight light_{xuanzhong, {.fast = 35, .slow = 50, .least = 10, .ask = 5}};
};

struct XinYBZhuanControl : BaseControl {
    XinYBZhuanControl() {
        reply(wheelWasTurned, [](const WheelDrawn& drawn) {
            session<All>().teshu[All::WheelTurns] = drawn.pool;
            SendEvent(Events::ybzhuangpan_award, drawn.cell);
        });
        addEvent(Events::return_zhuanpan, [](int32_t, int32_t row, bool) {
            if (row == Withdraw) session<All>().teshu[All::WheelTurns] = 0;
        });
    }
};

const Controller<XinYBZhuanControl> xinYBZhuanControl;
const Registered<XinYuanBaoZhuan> zhuanpan("zhuanpan");
const Offer<&XinYuanBaoZhuan::isAward> turnsPool;
const OpenRule opens("zhuanpan", [] {
    if (Offers::YBzhuanOver()) alertLanguage(Texts::notYetOpen);
    return !Offers::YBzhuanOver();
});

}  // namespace
