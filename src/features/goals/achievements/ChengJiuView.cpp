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

enum State : int32_t { Open, Waiting, Taken };

// Each group of a category tells its name and what all of it brings.
const Value& anyGroup(int32_t category) {
    static const Value none;
    auto groups = table("chengjiu")[category].fields();
    return groups.empty() ? none : groups.front().value;
}

BaseBoxpanel& gridAt(UIBase3D& view, Image& place, int slots) { return view.addOver<BaseBoxpanel>(place, slots, 1); }

// What a package's lists have of them.
struct ListedCategory {
    int32_t id;
};
struct ListedEntry {
    int32_t id;            // of the category
    std::string child_id;  // "3_12": the entry 12 of the group 3
    std::string desc;
    Value amount, item, item_num;
    int64_t progress;
    int32_t state;
};

struct ChengjiuListItem : fuli_anniuUI {
    ChengjiuListItem() { xuanzhong.name = "selectBox"; }
    int32_t category = 0;
    void dataSource(const ListedCategory& listed) { dataSource(listed.id); }
    void dataSource(int32_t shown) {
        category = shown;
        lab_name.text(anyGroup(category).s("name"));
        followTishi(*this, width() - 24, 0, [this] { return session<ChengJiuControl>().isWaiting(category); });
    }
};

struct Entry {
    int32_t category, subtype;
    Value row;
    AchievementState state;
    int order = 0;
    RowKey key() const { return std::pair(subtype, state.id); }
};

struct ChengJiuRightView : chengjiu_xiaoneibanUI {
    BaseBoxpanel& items = gridAt(*this, item1, 3);
    Entry shown;

    ChengJiuRightView() {
        click(but_lq,
              [this] { session<ChengJiuControl>().getChengjiuAward(shown.category, shown.subtype, shown.state.id); });
    }
    void dataSource(const Entry& entry) {
        shown = entry;
        double amount = entry.row.d("amount"), done = double(entry.state.progress);
        lab_chengjiuname.text(entry.row.s("desc"));
        lab_num.text(MoneyUtil::getMoneyShowStr(done < 0 ? amount : std::min(done, amount)) + "/" +
                     MoneyUtil::getMoneyShowStr(amount));
        setAwaditem(items, entry.row["award_item"], entry.row["award_num"]);
        showReward(entry.state.state, but_lq, img_lq, lab_num);
    }
    void dataSource(const ListedEntry& listed) {
        size_t between = listed.child_id.find('_') + 1;
        Value row = Value::object({{"desc", listed.desc}, {"amount", listed.amount}});
        row.set("award_item", listed.item);
        row.set("award_num", listed.item_num);
        dataSource(Entry{listed.id,
                         Value(listed.child_id.substr(0, between)).i(),
                         row,
                         {Value(listed.child_id.substr(between)).i(), listed.progress, listed.state}});
    }
};

// Achievements by their kinds. What can be taken stands first, beginning with the hardest, what was taken last.
struct ChengJiupanelView : chengjiu_item1UI {
    ChengJiuControl& control = session<ChengJiuControl>();
    BaseBoxpanel& items = gridAt(*this, item1, 5);
    std::vector<int32_t> categories;
    bool wasWaiting = false;  // something could be taken in the chosen one

    ChengJiupanelView() {
        for (const Value::Field& field : table("chengjiu").fields())
            categories.push_back(toInt(toNumber(field.name())));
        std::ranges::sort(categories);
        list_boss.clickRest = true;
        list_boss.selectHandler(then(&ChengJiupanelView::setSelectIndex));
        click(but_lq, [this] { control.getChengjiuAward(chosen(), 0, 0); });
        redrawOn(Events::r_chengjiudata, &ChengJiupanelView::upDateChengjiu);
    }
    void startOver() override { list_boss.selectedIndex(std::max(0, firstWaiting())); }
    void dataSource(const Value&) override {
        control.getData();
        upDateChengjiu();
    }
    int32_t chosen() const {
        auto* category = list_boss.selectedItem<int32_t>();
        return category ? *category : 0;
    }

    void upDateChengjiu() {
        list_boss.array<ChengjiuListItem>(categories);
        // Who has taken all that was here is led to where more waits.
        if (wasWaiting && !control.isWaiting(chosen()) && firstWaiting() >= 0) list_boss.selectedIndex(firstWaiting());
        setSelectIndex(list_boss.selectedIndex());
    }
    // The first category in which an achievement can be taken; -1: none.
    int firstWaiting() const {
        auto first = std::ranges::find_if(categories, [this](int32_t id) { return control.hasWaiting(id); });
        return first == categories.end() ? -1 : static_cast<int>(first - categories.begin());
    }
    void setSelectIndex(int index) {
        if (index < 0 || index >= static_cast<int>(categories.size())) return;
        int32_t category = chosen();
        wasWaiting = control.isWaiting(category);
        const Value& groups = table("chengjiu")[category];
        std::vector<Entry> entries;
        for (const Value::Field& group : groups.fields())
            for (const Value& row : group.value["detail"].items()) {
                int32_t subtype = toInt(toNumber(group.name())), id = row.i("child_id");
                auto* state = control.stateOf(category, subtype, id);
                entries.push_back({category, subtype, row, state ? *state : AchievementState{id, 0, Open}});
            }
        int hardest = 0;
        for (Entry& entry : entries) entry.order = entry.state.state == Waiting ? --hardest : entry.state.state;
        sortBy(entries, [](const Entry& entry) { return entry.order; });
        list_chengjiu.array<ChengJiuRightView>(entries);
        setAwaditem(items, anyGroup(category)["award_item"], anyGroup(category)["award_num"], false);
        int32_t award = control.awardState(category);
        showIf(award != Taken, but_lq);
        showIf(award == Taken, img_lq);
        but_lq.disabled(award == Open);
        ObjFilterUtil::showEffect(but_lq, award == Waiting);
    }
};

struct ChengJiuView : chengjiuUI {
    TabPane& tabs = add<TabPane>();

    ChengJiuView() {
        tabs.setPosition(24, 72);
        tabs.additem(btn_cj, "ChengJiupanelView");
        tabs.additem(btn_xz, "GongXunView");
        follow(*this, [] { return session<ChengJiuControl>().all.points; }).tell([this](int32_t points) {
            lab_jifen.text("成就积分 " + std::to_string(points));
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
