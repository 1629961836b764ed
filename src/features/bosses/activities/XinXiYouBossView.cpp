#include "features/bosses/activities/XinbossQMItem.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "kaifu_xiyou_listUI.h"
#include "kaifu_xiyouUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/OfferRow.h"

namespace {

// The column "special_condition_desc" of a row has several texts, separated by commas. From `Link` on they say where
// the player goes.
enum Field : size_t { Group, Picture, Caption, Text, Link };

std::string fieldOf(const ShownRow& row, Field field) {
    std::string text = row.data.s("special_condition_desc");
    auto fields = split(text, ',');
    return field < fields.size() ? std::string(fields[field]) : "";
}

struct Goal {
    ShownRow row;
    int place;  // the index in its group
};

class XinXiYouBossListItem : public kaifu_xiyou_listUI {
public:
    XinXiYouBossListItem() { click(goButton, &XinXiYouBossListItem::go); }
    // Shows a goal with its progress and reward. The button claims the reward, or leads to the bosses.
    void dataSource(const Goal& goal) {
        row_ = goal.row;
        int32_t needed = row_.data.i("get_condition1_num");
        int32_t done = std::min(row_.count, needed);
        bool isClaimed = row_.state == XinHuoDong::Taken;
        goalLabel.text(fillIn(fieldOf(row_, Text), {std::to_string(needed)}));
        showShare(progressLabel, done, needed);
        pictureImage.skin(fieldOf(row_, Picture));
        captionImage.skin("png.xiyou." + fieldOf(row_, Caption));
        numberClip.index(goal.place);
        showIf(!isClaimed, goButton);
        showIf(isClaimed, claimedImage);
        goButton.label(row_.isDue() ? language(Texts::claim) : labelForGoing_);
        setAwaditem(awards_, row_.data["award_items"], row_.data["award_num"]);
    }

private:
    // Claims the reward if the goal is reached. Otherwise it opens the page with the bosses that the player has to
    // kill.
    void go() {
        if (row_.isDue()) return row_.claim();
        const std::string text = row_.data.s("special_condition_desc");
        auto fields = split(text, ',');
        if (fields.size() > Link) session<BossTiaoZhanMangeS>().openYongZhe(std::span(fields).subspan(Link));
    }

    const std::string labelForGoing_ = goButton.label();
    ShownRow row_;
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(rewardSlot, 5, 1, SlotLook{.offx = 3});
};

// An activity with goals for killing bosses, in several groups.
class XinXiYouBossView : public kaifu_xiyouUI, public ActivityRowsPanel {
public:
    XinXiYouBossView() {
        groupsList.selectHandler(then([this](int tab) {
            if (tab >= 0 && tab < std::ssize(groups_)) {
                tab_ = tab;
                showGroup();
            }
        }));
    }

private:
    // Sorts the goals of the activity into groups, with a tab for each. The groups have numbers from 1 on. Goals with
    // the number 0 aren't shown.
    void redraw() override {
        auto goals = rows();
        if (goals.empty()) return;
        std::map<int32_t, std::vector<ShownRow>> groups;
        for (const ShownRow& goal : goals) {
            int32_t number = goal.data.i("special_condition");
            if (number > 0) groups[number].push_back(goal);
        }
        groups_.clear();
        std::vector<BossPage> tabs;
        for (auto& [number, group] : groups) {
            std::string groupName = fieldOf(group.back(), Group);
            bool isAnyDue = any(group, std::mem_fn(&ShownRow::isDue));
            tabs.push_back({.name = groupName, .isDue = isAnyDue, .isDone = false});
            groups_.push_back(std::move(group));
        }
        groupsList.array<XinbossQMItem>(std::move(tabs));
        groupsList.choose(tab_);
    }
    void showGroup() {
        std::vector<Goal> goals;
        for (const ShownRow& row : groups_[static_cast<size_t>(tab_)])
            goals.push_back({row, static_cast<int>(goals.size())});
        int firstUnfinished = indexOf(goals, false, [](const Goal& goal) { return goal.row.isDone(); });
        goalsList.array<XinXiYouBossListItem>(std::move(goals));
        goalsList.scrollTo(std::max(firstUnfinished, 0));
    }

    std::vector<std::vector<ShownRow>> groups_;
    int tab_ = 0;
};

const ActivityKind<XinXiYouBossView> xinXiYouBossView(69);
// For scripts.
const OfferRow<XinXiYouBossListItem> goalRow([](const Value& record) {
    auto number = static_cast<RowNumber>(record["data"].i("index"));
    ShownRow row{record["data"], number, record.i("state"), record.i("numd"), record.i("hid"), record.i("ptype")};
    return Goal{row, record.i("index")};
});

}  // namespace
