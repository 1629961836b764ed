#include "base/text.h"
#include "features/goals/rank/events.h"
#include "features/goals/rank/LadderView.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "session/events.h"
#include "velm/ObjFilterUtil.h"
#include "world/notices/events.h"
#include "world/replication/events.h"

namespace {

// The official ranks, which one climbs with merits. Each pays a salary a day.
struct GuanZhiContrl : BaseControl {
    enum Award { Waiting, Taken, None };

    GuanZhiContrl() {
        reply(Events::s_gongxunaward, [] { SendEvent(Events::s_gongxunxinxi); });
        reply(Events::s_gongxunxinxi, [this](int32_t state) {
            gongxunType = state;
            SendEvent(Events::up_gongxundata);
        });
        addEvent(Events::r_gongxun, &GuanZhiContrl::start);
    }
    void start() override { SendEvent(Events::s_gongxunxinxi); }

    // What the next rank takes; 0 at the top.
    static int32_t needed() {
        int32_t rank = myself().chenghao;
        return rankRow(rank + 1).isNull() ? 0 : table("title_point")["level_up"][rank].i("need_gx");
    }
    static const Value& rankRow(int32_t rank) { return table("title_point")["title"][rank]; }

    int32_t gongxunType = None;
};

const Controller<GuanZhiContrl> guanZhiContrl;
const OfferAs salary("ChengzhangGan.gongxunType", &GuanZhiContrl::gongxunType);  // for scripts

const Ladder ranks{"官职",
                   "击败怪物可获得功勋",
                   10015,
                   [] { return myself().chenghao; },
                   [] { return int64_t{myself().gongxunzhi}; },
                   [] { return int64_t{GuanZhiContrl::needed()}; },
                   nullptr,
                   GuanZhiContrl::rankRow};

// Whoever stands at the top isn't reminded of his salary.
const RedDot officeWaits("guanzhi", [] {
    bool isPaid = myself().chenghao > 0 && session<GuanZhiContrl>().gongxunType == GuanZhiContrl::Waiting;
    return ranks.canRise() || (isPaid && GuanZhiContrl::needed() > 0);
});

struct HuoyueGuanzhiView : LadderView {
    GuanZhiContrl& control = session<GuanZhiContrl>();

    HuoyueGuanzhiView() : LadderView(ranks) {
        click(but_lingqu, [] { SendEvent(Events::s_gongxunaward); });
        redrawOn(Events::r_gongxun, &HuoyueGuanzhiView::redraw);
        redrawOn(Events::up_gongxundata, &HuoyueGuanzhiView::isAward);
        addEvent(Events::guangzhi_shengji_chenggong, [this] { celebrate(UIeffadd::SHENGJI); });
    }
    void opened() override {
        LadderView::opened();
        SendEvent(Events::s_gongxunxinxi);
        isAward();
    }
    void rise() override {
        if (ranks.canRise()) SendEvent(Events::s_gongxun);
        else Prompts::showKuaiJie("guanzhi");
    }
    std::string nameOf(int32_t rank) const override {
        const std::string all = GuanZhiContrl::rankRow(rank).s("name");
        auto names = split(all, ',');
        auto job = static_cast<size_t>(std::max(0, myself().faction - 1));
        return all.empty() ? "白身" : std::string(names[std::min(job, names.size() - 1)]);
    }
    std::string iconOf(int32_t rank) const override { return GuanZhiContrl::rankRow(rank).s("icon_show"); }
    void redraw() override {
        LadderView::redraw();
        isAward();
    }

    void isAward() {
        bool hasRank = ranks.hasBegun() && myself().chenghao > 0, isTaken = control.gongxunType == GuanZhiContrl::Taken;
        lab_hdjb.text(GuanZhiContrl::rankRow(myself().chenghao)["award_num"][0].s() + "金币");
        showIf(hasRank, lab_fl, lab_hdjb);
        showIf(hasRank && !isTaken, but_lingqu);
        showIf(hasRank && isTaken, yilingqu);
        but_lingqu.disabled(control.gongxunType != GuanZhiContrl::Waiting);
        ObjFilterUtil::showEffect(but_lingqu, hasRank && control.gongxunType == GuanZhiContrl::Waiting);
    }
};

const Registered<HuoyueGuanzhiView> guanzhi("guanzhi");

}  // namespace
