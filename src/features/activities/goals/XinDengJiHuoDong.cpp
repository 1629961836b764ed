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

constexpr int32_t reincarnationGoals = 2039;  // the id of an activity

// The player's progress in the goals of an activity. The server sends it for some activities. Others depend on a piece
// of equipment that the player wears, on his rings, or on his level.
int32_t getCurrNum(int32_t hid, bool isRebirth, int32_t ring) {
    struct Source {
        int32_t hid;    // the activity
        int32_t value;  // a key of the server's numbers, or a part of the body
    };
    constexpr Source serverValues[] = {{1023, All::GoalValueDaily}, {1024, All::GoalValueDaily},
                                       {1025, All::GoalValueDaily}, {2031, All::GoalValue2031},
                                       {2037, All::GoalValue2037},  {2038, All::GoalValue2038}};
    constexpr Source equipmentParts[] = {{2005, 14}, {2036, 14}, {2006, 18}, {2007, 16}, {2028, 12}};
    if (auto* source = findIn(serverValues, hid, &Source::hid)) return session<All>().special(source->value);
    if (auto* source = findIn(equipmentParts, hid, &Source::hid)) {
        auto piece = wornAt(source->value);
        return piece ? piece->jielvl : 0;  // its tier
    }
    if (hid == reincarnationGoals) return myself().lunlvl;
    if (hid == All::TeJieDaMoId) return ringLevel(ring);
    if (hid != All::DengLevelId) return 0;
    return isRebirth ? myself().trangeLvl : myself().lvl;
}

// A goal of an activity, with its reward.
struct Goal : ShownRow {
    // Returns true if only the first players of the server who reach the goal get the reward.
    bool isForFirst() const { return data.i("global_limit_num") > 0; }
    // Returns how many players can still get the reward. If it isn't only for the first players, returns how often this
    // player can still get it.
    int32_t left() const {
        return std::max(0, data.i(isForFirst() ? "global_limit_num" : "personal_limit_num") - count);
    }
    // Goals above level 1000 are for the number of rebirths: 1003 stands for three.
    bool isRebirth() const { return hid == All::DengLevelId && data.i("get_condition1") > 1000; }
    int32_t target() const { return data.i("get_condition1") % (isRebirth() ? 1000 : INT32_MAX); }
    std::string progress() const {
        constexpr int32_t activitiesWithoutNumbers[] = {2006, 2007, 2028}, unreachedText = 180220;
        int32_t wanted = hid == All::TeJieDaMoId ? data.i("get_condition1_num") : target();
        if (!wanted) return "未激活";
        if (has(activitiesWithoutNumbers, hid)) return language(unreachedText);
        return std::to_string(getCurrNum(hid, isRebirth(), data.i("special_condition"))) + "/" + std::to_string(wanted);
    }
};

class XdengjiItem : public kaifu_dengji_listUI {
public:
    XdengjiItem() {
        click(claimButton, [this] {
            constexpr int32_t noneLeftText = 21505;
            if (goal_.left()) goal_.claim();
            else alertLanguage(noneLeftText);
        });
    }
    void dataSource(const ShownRow& row) {
        goal_ = {row};
        titleLabel.text(fillIn(goal_.data.s("special_condition_desc"), {std::to_string(goal_.target())}));
        leftLabel.text(std::to_string(goal_.left()));
        showIf(goal_.isForFirst(), leftLabel, leftCaptionLabel);
        setAwaditem(rewards_, goal_.data["award_items"], goal_.data["award_num"]);
        showState();
    }

private:
    void showState() {
        bool isClaimed = goal_.isDone();
        bool isGone = goal_.isForFirst() && !goal_.left() && !isClaimed;  // other players have got all rewards
        bool isClaimable = !isGone && goal_.isDue();
        showIf(isGone, allTakenLabel);
        showIf(isClaimable, claimButton);
        showIf(isClaimed, takenImage);
        showIf(!isGone && !isClaimable && !isClaimed, progressLabel);
        progressLabel.text(goal_.progress());
        ObjFilterUtil::showEffect(claimButton, isClaimable);
    }

    Goal goal_{};
    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(awardsPlaceholder, 5, 1, SlotLook{.offx = 3});
};

// The page of an activity with goals and their rewards.
class XinDengJiHuoDong : public kaifu_dengjiUI, public ActivityRowsPanel {
public:
    XinDengJiHuoDong() { addEvent(Events::return_xinhuodonglist, &XinDengJiHuoDong::redraw); }
    // If the rewards are only for the first players, others may have got some of them since the last answer. So the
    // page asks the server again.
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
