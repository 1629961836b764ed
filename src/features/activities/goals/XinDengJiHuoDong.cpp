#include "gamedata/ItemDataManager.h"
#include "gamedata/ringLevel.h"
#include "gamedata/UserData.h"
#include "kaifu_dengji_listUI.h"
#include "kaifu_dengjiUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/events.h"

namespace {

using All = XinHuoDongGanS;

// How far the player is in what an activity is about.
int32_t getCurrNum(int32_t hid, bool isRebirth, int32_t ring) {
    struct Source {
        int32_t hid, value;
    };
    constexpr Source told[] = {{1023, All::GoalValueDaily}, {1024, All::GoalValueDaily}, {1025, All::GoalValueDaily},
                               {2031, All::GoalValue2031},  {2037, All::GoalValue2037},  {2038, All::GoalValue2038}};
    constexpr Source worn[] = {{2005, 14}, {2036, 14}, {2006, 18}, {2007, 16}, {2028, 12}};  // tiers, by part
    for (const Source& source : told)
        if (source.hid == hid) return session<All>().special(source.value);
    for (const Source& source : worn) {
        if (source.hid != hid) continue;
        auto piece = wornAt(source.value);
        return piece ? piece->jielvl : 0;
    }
    if (hid == 2039) return myself().lunlvl;
    if (hid == 2040) return ringLevel(ring);
    if (hid != All::DengLevelId) return 0;
    return isRebirth ? myself().trangeLvl : myself().lvl;
}

struct Goal : ShownRow {
    bool isForFirst() const { return data.i("global_limit_num") > 0; }  // only so many of the server get it
    int32_t left() const {
        return std::max(0, data.i(isForFirst() ? "global_limit_num" : "personal_limit_num") - count);
    }
    // Levels above 1000 count rebirths.
    bool isRebirth() const { return hid == All::DengLevelId && data.i("get_condition1") > 1000; }
    int32_t target() const { return data.i("get_condition1") % (isRebirth() ? 1000 : INT32_MAX); }
    std::string progress() const {
        constexpr int32_t byTier[] = {2006, 2007, 2028}, notYet = 180220;
        int32_t wanted = hid == 2040 ? data.i("get_condition1_num") : target();
        if (!wanted) return "未激活";
        if (has(byTier, hid)) return language(notYet);
        return std::to_string(getCurrNum(hid, isRebirth(), data.i("special_condition"))) + "/" + std::to_string(wanted);
    }
};

class XdengjiItem : public kaifu_dengji_listUI {
public:
    XdengjiItem() {
        click(claimButton, [this] {
            if (goal_.left()) goal_.claim();
            else alertLanguage(21505);
        });
    }
    void dataSource(const ShownRow& row) {
        const Goal& goal = goal_ = {row};
        titleLabel.text(fillIn(goal.data.s("special_condition_desc"), {std::to_string(goal.target())}));
        leftLabel.text(std::to_string(goal.left()));
        showIf(goal.isForFirst(), leftLabel, leftCaptionLabel);
        setAwaditem(awards_, goal.data["award_items"], goal.data["award_num"]);
        bool isGone = goal.isForFirst() && !goal.left() && !goal.isDone(), isDue = !isGone && goal.isDue();
        showIf(isGone, allTakenLabel);
        showIf(isDue, claimButton);
        showIf(goal.isDone(), takenImage);
        showIf(!isGone && !isDue && !goal.isDone(), progressLabel);
        progressLabel.text(goal.progress());
        ObjFilterUtil::showEffect(claimButton, isDue);
    }

private:
    Goal goal_{};
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(awardsPlaceholder, 5, 1, SlotLook{.offx = 3});
};

// Goals with a reward each, some of them only for the first who get there.
class XinDengJiHuoDong : public kaifu_dengjiUI, public ActivityRowsPanel {
public:
    XinDengJiHuoDong() { addEvent(Events::return_xinhuodonglist, &XinDengJiHuoDong::redraw); }
    // Others may have taken some of those that are only for the first.
    void setDate(int32_t hid, int32_t ptype) override {
        ActivityRowsPanel::setDate(hid, ptype);
        std::vector<ShownRow> goals = rows();
        if (!goals.empty() && Goal{goals[0]}.isForFirst())
            SendEvent(Events::send_xinhuodonglist, ptype, std::vector{ActivityTag{hid}});
    }

private:
    void redraw() override {
        introduce(lab_ms, time, true);
        list_dj.array<XdengjiItem>(rowsByState());
    }
};

const OfferRow<XdengjiItem, ShownRow> goalRow;
const ActivityKind<XinDengJiHuoDong> xinDengJiHuoDong(3);
const OfferAs goalValues("XinHuoDongGanS.getCurrNum", getCurrNum, false, 0);

}  // namespace
