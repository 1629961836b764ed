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

int32_t wantedOf(const Value& row) { return row["get_condition1"][0].i(); }
int32_t countOf(const Value& row) { return row["get_condition1_num"][0].i(); }
std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }
// What he would miss he may hand in, but nothing calls for it.
bool calls(const ShownRow& row) {
    auto last = row.isDue() ? session<ItemDataManager>().lastToGo(wantedOf(row.data), countOf(row.data)) : nullptr;
    return last && whyThisOne(*last).empty();
}

// What somebody handed in, and what it brought him.
class HishouJiLuItem : public huishou_list1UI {
public:
    void dataSource(const ActivityRecord& record) {
        img_wp1.show(record.itemid, record.itemnum);
        lab_cs0.text(record.names);
        lab_cs1.text(nameOf(record.itemid));
        Value award;
        for (const auto& [row, index] : session<XinHuoDongGanS>().getOtherHDArr(XinHuoDongGanS::HuiShouId))
            if (wantedOf(row) == record.itemid) award = row;
        awards_.cleartItem();
        setAwaditem(awards_, award["award_items"], award["award_num"]);
    }

private:
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(img_wp2, 2, 1, SlotLook{.offx = 3});
};

struct HuiShouActivityJilu : huishou_jiluUI {
    HuiShouActivityJilu() {
        click(but_close, [this] { removeSelf(); });
        addEvent(Events::r_huishouactivityjilu,
                 [this](const std::vector<ActivityRecord>& records) { list_item.array<HishouJiLuItem>(records); });
    }
    void dataSource(const Value&) override { SendEvent(Events::send_god_money_alljilu); }  // it is shown
};

class HuiShouActivityItem : public huishou_huodongUI {
public:
    HuiShouActivityItem() {
        click(but_qiandao, [this] { MessageAlert({recycling, row_}, {.cancel = true}); });
    }
    void dataSource(const ShownRow& row) {
        row_ = row;
        img_wp1.show(wantedOf(row.data), countOf(row.data));
        lab_cs1.text(nameOf(wantedOf(row.data)));
        lab_cs.fillIn(row.data.i("global_limit_num") - row.count);
        setAwaditem(awards_, row.data["award_items"], row.data["award_num"]);
        showIf(row.isDone(), duihuan);
        showIf(!row.isDone(), but_qiandao);
        but_qiandao.disabled(!row.isDue());
    }

private:
    static Asking recycling(const ShownRow& row) {
        constexpr int32_t askToHandOver = 215206;
        Deal deal{.costs = {{wantedOf(row.data), countOf(row.data)}}, .isEveryday = true};
        return deal.asking(language(askToHandOver), row.order());
    }

    ShownRow row_;
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(img_wp2, 2, 1, SlotLook{.offx = 3});
};

// Takes back what players don't need any more, sorted by kinds, and gives something better for it.
class HuiShouActivityView : public huishou_huodon1UI, public ActivityRowsPanel {
public:
    HuiShouActivityView() {
        tabs_.addBtnArr({&btn_1, &btn_2, &btn_3, &btn_4, &btn_5});
        tabs_.setindex(0);
        click(but_qiandao, &HuiShouActivityView::turnLog);
        addEvent(Events::return_xinhuodonglist, &HuiShouActivityView::redraw);
    }

private:
    void redraw() override {
        introduce(shuoming, time, true);
        std::array<bool, 5> isDue{};
        for (const ShownRow& row : rows())
            if (int32_t tab = tabOf(row); tab >= 0 && tab < 5) isDue[static_cast<size_t>(tab)] |= calls(row);
        for (int tab = 0; tab < 5; ++tab) showTishi(*btn_[tab], isDue[static_cast<size_t>(tab)], 112, 2);
        showTab();
    }
    static int32_t tabOf(const ShownRow& row) { return row.data.i("special_condition") - 1; }
    void showTab() {
        std::vector<ShownRow> shown;
        for (ShownRow& row : rows())
            if (tabOf(row) == tabs_.index()) shown.push_back(std::move(row));
        list_item.array<HuiShouActivityItem>(std::move(shown));
    }
    void turnLog() {
        if (HuiShouActivityJilu* log = log_.turn()) log->dataSource(Value());
    }

    Sheet<HuiShouActivityJilu>& log_ = add<Sheet<HuiShouActivityJilu>>();
    TabPane& tabs_ = add<TabPane>(then([this](int) {
                                      if (hid_) showTab();
                                  }),
                                  false);
};

// As lists of a package have them.
struct GivenExchange {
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
const OfferRow<HuiShouActivityItem, GivenExchange> exchangeRow;
const OfferRow<HishouJiLuItem, ActivityRecord> recordRow;

const ActivityKind<HuiShouActivityView> huiShouActivityView(72);
const ActivityRule recycled(XinHuoDongGanS::HuiShouId,
                            [] { return any(activityRows(XinHuoDongGanS::HuiShouId, 0), calls); });

}  // namespace
