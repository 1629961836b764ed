#include "base/lists.h"
#include "features/activities/frame/events.h"
#include "features/activities/frame/messages.h"
#include "features/activities/recycle/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "huishou_huodon1UI.h"
#include "huishou_huodongUI.h"
#include "huishou_jiluUI.h"
#include "huishou_list1UI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/events.h"
#include "screens/whyDear.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/TabPane.h"
#include "script/session.h"

namespace {

// The item that a row takes, and how many of it.
int32_t itemOf(const Value& row) { return row["get_condition1"][0].i(); }
int32_t countOf(const Value& row) { return row["get_condition1_num"][0].i(); }
std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }
// Whether a row causes a red dot: the player can hand in the item, and wouldn't lose one that he has improved.
bool causesDot(const ShownRow& row) {
    if (!row.isDue()) return false;
    auto lastLost = session<ItemDataManager>().lastToGo(itemOf(row.data), countOf(row.data));
    return lastLost && whyThisOne(*lastLost).empty();
}

// A record: an item that a player has handed in, and what he has got for it.
class HishouJiLuItem : public huishou_list1UI {
public:
    void dataSource(const ActivityRecord& record) {
        givenSlot.show(record.itemid, record.itemnum);
        playerLabel.text(record.names);
        nameLabel.text(nameOf(record.itemid));
        Value exchange;
        for (const auto& [row, index] : session<XinHuoDongGanS>().getOtherHDArr(XinHuoDongGanS::HuiShouId))
            if (itemOf(row) == record.itemid) exchange = row;
        rewards_.cleartItem();
        setAwaditem(rewards_, exchange["award_items"], exchange["award_num"]);
    }

private:
    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardSlotImage, 2, 1, SlotLook{.offx = 3});
};

// The list of these records, which opens over the page.
struct HuiShouActivityJilu : huishou_jiluUI {
    HuiShouActivityJilu() {
        click(closeButton, [this] { removeSelf(); });
        addEvent(Events::r_huishouactivityjilu,
                 [this](const std::vector<ActivityRecord>& records) { recordList.array<HishouJiLuItem>(records); });
    }
    // Called when the list opens.
    void dataSource(const Value&) override { SendEvent(Events::send_god_money_alljilu); }
};

class HuiShouActivityItem : public huishou_huodongUI {
public:
    HuiShouActivityItem() {
        click(exchangeButton, [this] { MessageAlert({exchanging, row_}, {.cancel = true}); });
    }
    void dataSource(const ShownRow& row) {
        row_ = row;
        givenSlot.show(itemOf(row.data), countOf(row.data));
        nameLabel.text(nameOf(itemOf(row.data)));
        timesLabel.fillIn(row.data.i("global_limit_num") - row.count);
        setAwaditem(rewards_, row.data["award_items"], row.data["award_num"]);
        showIf(row.isDone(), doneImage);
        showIf(!row.isDone(), exchangeButton);
        exchangeButton.disabled(!row.isDue());
    }

private:
    static Asking exchanging(const ShownRow& row) {
        constexpr int32_t askToHandOver = 215206;
        Deal deal{.costs = {{itemOf(row.data), countOf(row.data)}}, .isEveryday = true};
        return deal.asking(language(askToHandOver), row.order());
    }

    ShownRow row_;
    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardSlotImage, 2, 1, SlotLook{.offx = 3});
};

// The page on which players hand in items that they don't need any more, and get better ones. There is a tab for each
// kind of items.
class HuiShouActivityView : public huishou_huodon1UI, public ActivityRowsPanel {
public:
    HuiShouActivityView() {
        tabs_.addBtnArr({&tabButton1, &tabButton2, &tabButton3, &tabButton4, &tabButton5});
        tabs_.setindex(0);
        click(recordsButton, &HuiShouActivityView::turnRecords);
        addEvent(Events::return_xinhuodonglist, &HuiShouActivityView::redraw);
    }

private:
    void redraw() override {
        introduce(descriptionLabel, periodLabel, true);
        for (int tab = 0; tab < static_cast<int>(tabButton.size()); ++tab) {
            bool hasDot = any(rowsOf(tab), causesDot);
            showTishi(*tabButton[static_cast<size_t>(tab)], hasDot, 112, 2);
        }
        showTab();
    }
    std::vector<ShownRow> rowsOf(int tab) const {
        std::vector<ShownRow> tabRows = rows();
        drop(tabRows, [=](const ShownRow& row) { return row.data.i("special_condition") != tab + 1; });
        return tabRows;
    }
    void showTab() { exchangeList.array<HuiShouActivityItem>(rowsOf(tabs_.index())); }
    // Opens or closes the list of records.
    void turnRecords() {
        HuiShouActivityJilu* opened = records_.turn();
        if (opened) opened->dataSource(Value());
    }

    Sheet<HuiShouActivityJilu>& records_ = add<Sheet<HuiShouActivityJilu>>();
    TabPane& tabs_ = add<TabPane>(then([this](int) {
                                      if (hid_) showTab();
                                  }),
                                  false);
};

// A row in a list of a script, with the names of the fields that scripts use.
struct ScriptExchange {
    int32_t item_id = 0, item_num = 0;
    Value award_items, award_num;
    int32_t max = 0, index = 0, state = 0, num = 0, paneType = 0;

    operator ShownRow() const {
        Value data = Value::object({{"get_condition1", std::vector<Value>{item_id}},
                                    {"get_condition1_num", std::vector<Value>{item_num}},
                                    {"award_items", award_items},
                                    {"award_num", award_num},
                                    {"global_limit_num", max}});
        return {data, RowNumber{index}, state, max - num, XinHuoDongGanS::HuiShouId, paneType, index};
    }
};
const OfferRow<HuiShouActivityItem, ScriptExchange> exchangeRow;
const OfferRow<HishouJiLuItem, ActivityRecord> recordRow;

const ActivityKind<HuiShouActivityView> huiShouActivityView(72);
const ActivityRule recyclingRule(XinHuoDongGanS::HuiShouId,
                                 [] { return any(activityRows(XinHuoDongGanS::HuiShouId, 0), causesDot); });

}  // namespace
