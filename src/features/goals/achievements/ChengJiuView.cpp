#include "base/number.h"
#include "chengjiu_item1UI.h"
#include "chengjiu_xiaoneibanUI.h"
#include "chengjiuUI.h"
#include "features/goals/achievements/ChengJiuControl.h"
#include "features/goals/achievements/events.h"
#include "fuli_anniuUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/showReward.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

// The states of a reward: not earned yet, earned, taken.
enum State : int32_t { Open, Earned, Taken };

// The row of the first group in a category. The rows of all groups repeat the name and the reward of their category, so
// the first one is enough to show them.
const Value& firstGroup(int32_t category) {
    static const Value none;
    auto groups = table("chengjiu")[category].fields();
    return groups.empty() ? none : groups.front().value;
}

BaseBoxpanel& gridAt(UIBase3D& view, Image& place, int slots) { return view.addOver<BaseBoxpanel>(place, slots, 1); }

// The records with which scripts fill the lists.
struct ListedCategory {
    int32_t id;
};
struct ListedEntry {
    int32_t id;            // the category
    std::string child_id;  // the group and the number of the achievement, such as "3_12"
    std::string desc;
    Value amount, item, item_num;
    int64_t progress;
    int32_t state;
};

// A button that selects a category.
struct ChengjiuListItem : fuli_anniuUI {
    ChengjiuListItem() { xuanzhong.name = "selectBox"; }
    int32_t category = 0;
    void dataSource(const ListedCategory& listed) { dataSource(listed.id); }
    void dataSource(int32_t shown) {
        category = shown;
        lab_name.text(firstGroup(category).s("name"));
        followTishi(*this, width() - 24, 0, [this] { return session<ChengJiuControl>().isWaiting(category); });
    }
};

// An achievement in the list.
struct Entry {
    int32_t category, subtype;
    Value row;
    AchievementState state;
    int order = 0;  // achievements with a smaller number stand higher
    RowKey key() const { return std::pair(subtype, state.id); }
};

struct ChengJiuRightView : chengjiu_xiaoneibanUI {
    BaseBoxpanel& items = gridAt(*this, rewardsPlace, 3);
    Entry shown;

    ChengJiuRightView() {
        click(claimButton,
              [this] { session<ChengJiuControl>().getChengjiuAward(shown.category, shown.subtype, shown.state.id); });
    }
    void dataSource(const Entry& entry) {
        shown = entry;
        double needed = entry.row.d("amount"), progress = double(entry.state.progress);
        double shownProgress = progress < 0 ? needed : std::min(progress, needed);
        goalLabel.text(entry.row.s("desc"));
        progressLabel.text(MoneyUtil::getMoneyShowStr(shownProgress) + "/" + MoneyUtil::getMoneyShowStr(needed));
        setAwaditem(items, entry.row["award_item"], entry.row["award_num"]);
        showReward(entry.state.state, claimButton, claimedImage, progressLabel);
    }
    void dataSource(const ListedEntry& listed) {
        size_t idBegin = listed.child_id.find('_') + 1;
        int32_t subtype = Value(listed.child_id.substr(0, idBegin)).i();
        int32_t id = Value(listed.child_id.substr(idBegin)).i();
        Value row = Value::object({{"desc", listed.desc}, {"amount", listed.amount}});
        row.set("award_item", listed.item);
        row.set("award_num", listed.item_num);
        dataSource(Entry{listed.id, subtype, row, {id, listed.progress, listed.state}});
    }
};

// The first tab: the achievements of the selected category, and the reward for all of them together.
struct ChengJiupanelView : chengjiu_item1UI {
    ChengJiuControl& control = session<ChengJiuControl>();
    BaseBoxpanel& items = gridAt(*this, rewardsPlace, 5);
    std::vector<int32_t> categories;
    bool wasWaiting = false;  // the player could claim a reward in the selected category

    ChengJiupanelView() {
        for (const Value::Field& field : table("chengjiu").fields())
            categories.push_back(toInt(toNumber(field.name())));
        std::ranges::sort(categories);
        categoryList.clickRest = true;
        categoryList.selectHandler(then(&ChengJiupanelView::showCategory));
        // Two zeros stand for the reward of the whole category.
        click(claimButton, [this] { control.getChengjiuAward(chosen(), 0, 0); });
        redrawOn(Events::r_chengjiudata, &ChengJiupanelView::upDateChengjiu);
    }
    void startOver() override { categoryList.selectedIndex(std::max(0, firstWaiting())); }
    void dataSource(const Value&) override {
        control.getData();
        upDateChengjiu();
    }
    int32_t chosen() const {
        auto* category = categoryList.selectedItem<int32_t>();
        return category ? *category : 0;
    }

    void upDateChengjiu() {
        categoryList.array<ChengjiuListItem>(categories);
        // When the player has taken all rewards of a category, the next category with a reward for him is selected.
        bool hasTakenAll = wasWaiting && !control.isWaiting(chosen());
        if (hasTakenAll && firstWaiting() >= 0) categoryList.selectedIndex(firstWaiting());
        showCategory(categoryList.selectedIndex());
    }
    // The index of the first category in which the player can claim an achievement's reward, or -1.
    int firstWaiting() const {
        auto first = std::ranges::find_if(categories, [this](int32_t id) { return control.hasWaiting(id); });
        return first == categories.end() ? -1 : static_cast<int>(first - categories.begin());
    }
    // Shows the achievements of the selected category, and the reward for all of them together. `index` is the selected
    // row in the list of categories, or -1.
    void showCategory(int index) {
        if (index < 0 || index >= static_cast<int>(categories.size())) return;
        int32_t category = chosen();
        wasWaiting = control.isWaiting(category);
        achievementList.array<ChengJiuRightView>(entriesOf(category));
        const Value& group = firstGroup(category);
        setAwaditem(items, group["award_item"], group["award_num"], false);
        int32_t reward = control.awardState(category);
        showIf(reward != Taken, claimButton);
        showIf(reward == Taken, claimedImage);
        claimButton.disabled(reward == Open);
        ObjFilterUtil::showEffect(claimButton, reward == Earned);
    }
    // The achievements of a category. Those with an earned reward stand first, beginning with the hardest one. Those
    // whose reward was taken stand last.
    std::vector<Entry> entriesOf(int32_t category) const {
        std::vector<Entry> entries;
        int earned = 0;
        for (const Value::Field& group : table("chengjiu")[category].fields())
            for (const Value& row : group.value["detail"].items()) {
                int32_t subtype = toInt(toNumber(group.name())), id = row.i("child_id");
                auto* known = control.stateOf(category, subtype, id);
                AchievementState state = known ? *known : AchievementState{id, 0, Open};
                if (state.state == Earned) ++earned;
                // Earned rewards get the numbers -1, -2, -3 and so on. The hardest achievement is the last one in the
                // table, so it gets the smallest number and stands first.
                int order = state.state == Earned ? -earned : state.state;
                entries.push_back({category, subtype, row, state, order});
            }
        sortBy(entries, [](const Entry& entry) { return entry.order; });
        return entries;
    }
};

// The window of the achievements (成就), with a tab for the medal.
struct ChengJiuView : chengjiuUI {
    TabPane& tabs = add<TabPane>();

    ChengJiuView() {
        tabs.setPosition(24, 72);
        tabs.additem(achievementsTab, "ChengJiupanelView");
        tabs.additem(medalTab, "GongXunView");
        follow(*this, [] { return session<ChengJiuControl>().all.points; }).tell([this](int32_t points) {
            pointsLabel.text("成就积分 " + std::to_string(points));
        });
    }
    void opened() override { tabs.setindex(index, true); }
};

const Registered<ChengJiuView> chengjiu("chengjiu");
const Registered<ChengJiupanelView> page;
const Offer<&ChengJiupanelView::upDateChengjiu> refreshes;
const OfferRow<ChengjiuListItem, ListedCategory> categoryCard;
const OfferRecord<ListedCategory> newCategory("ChengjiuListVo");
const OfferRow<ChengJiuRightView, ListedEntry> entryCard;

}  // namespace
