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

// The state of the official ranks (官职). The player climbs them with merits (功勋), and each rank pays a daily salary.
struct GuanZhiContrl : BaseControl {
    enum Salary { Claimable, Taken, None };

    GuanZhiContrl() {
        // When the player has claimed his salary, the client asks for the new state of the salary.
        reply(Events::s_gongxunaward, [] { SendEvent(Events::s_gongxunxinxi); });
        reply(Events::s_gongxunxinxi, [this](int32_t state) {
            gongxunType = state;
            SendEvent(Events::up_gongxundata);
        });
        addEvent(Events::r_gongxun, &GuanZhiContrl::start);
    }
    void start() override { SendEvent(Events::s_gongxunxinxi); }

    // The merits that the next rank needs; 0 at the highest one.
    static int32_t needed() {
        int32_t rank = myself().chenghao;
        return rankRow(rank + 1).isNull() ? 0 : table("title_point")["level_up"][rank].i("need_gx");
    }
    static const Value& rankRow(int32_t rank) { return table("title_point")["title"][rank]; }

    int32_t gongxunType = None;  // today's Salary
};

const Controller<GuanZhiContrl> guanZhiContrl;
const OfferAs salary("ChengzhangGan.gongxunType", &GuanZhiContrl::gongxunType);  // for scripts

const Ladder ranks{.title = "官职",
                   .hint = "击败怪物可获得功勋",
                   .goal = 10015,
                   .level = [] { return myself().chenghao; },
                   .points = [] { return int64_t{myself().gongxunzhi}; },
                   .needed = [] { return int64_t{GuanZhiContrl::needed()}; },
                   .from = nullptr,
                   .row = GuanZhiContrl::rankRow};

// The red dot: the player can get the next rank or claim his salary. At the highest rank the salary has no dot.
const RedDot officeWaits("guanzhi", [] {
    bool hasSalary = myself().chenghao > 0 && session<GuanZhiContrl>().gongxunType == GuanZhiContrl::Claimable;
    bool isHighest = GuanZhiContrl::needed() <= 0;
    return ranks.canRise() || (hasSalary && !isHighest);
});

// The window of the official ranks.
struct HuoyueGuanzhiView : LadderView {
    GuanZhiContrl& control = session<GuanZhiContrl>();

    HuoyueGuanzhiView() : LadderView(ranks) {
        click(claimButton, [] { SendEvent(Events::s_gongxunaward); });
        redrawOn(Events::r_gongxun, &HuoyueGuanzhiView::redraw);
        redrawOn(Events::up_gongxundata, &HuoyueGuanzhiView::showSalary);
        addEvent(Events::guangzhi_shengji_chenggong, [this] { celebrate(UIeffadd::SHENGJI); });
    }
    void opened() override {
        LadderView::opened();
        SendEvent(Events::s_gongxunxinxi);
        showSalary();
    }
    void rise() override {
        if (ranks.canRise()) SendEvent(Events::s_gongxun);
        else Prompts::showKuaiJie("guanzhi");
    }
    // The table has a name for each class, separated by commas. A player without a rank is a commoner.
    std::string nameOf(int32_t rank) const override {
        const std::string column = GuanZhiContrl::rankRow(rank).s("name");
        if (column.empty()) return "白身";
        auto names = split(column, ',');
        auto playerClass = static_cast<size_t>(std::max(0, myself().faction - 1));
        return std::string(names[std::min(playerClass, names.size() - 1)]);
    }
    std::string iconOf(int32_t rank) const override { return GuanZhiContrl::rankRow(rank).s("icon_show"); }
    void redraw() override {
        LadderView::redraw();
        showSalary();
    }

    // Shows today's salary, with the button to claim it.
    void showSalary() {
        bool hasRank = ranks.hasBegun() && myself().chenghao > 0;
        bool isTaken = control.gongxunType == GuanZhiContrl::Taken;
        bool isClaimable = control.gongxunType == GuanZhiContrl::Claimable;
        salaryLabel.text(GuanZhiContrl::rankRow(myself().chenghao)["award_num"][0].s() + "金币");
        showIf(hasRank, salaryCaption, salaryLabel);
        showIf(hasRank && !isTaken, claimButton);
        showIf(hasRank && isTaken, claimedImage);
        claimButton.disabled(!isClaimable);
        ObjFilterUtil::showEffect(claimButton, hasRank && isClaimable);
    }
};

const Registered<HuoyueGuanzhiView> guanzhi("guanzhi");

}  // namespace
