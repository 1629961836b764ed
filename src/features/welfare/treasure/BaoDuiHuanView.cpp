#include "baozang_duihuan_list2UI.h"
#include "baozang_duihuan_listUI.h"
#include "baozang_duihuanUI.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasure/messages.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t points = 7;

struct Category {
    int index = 0;
    std::string name;
};
struct BaoDuihuanLabelItemView : baozang_duihuan_list2UI {
    void dataSource(const Category& category) {
        lab_name.text(category.name);
        followTishi(*this, width() - 26, 2, [page = category.index] { return BaozangGan::duihuanGan(page); });
    }
};

// Points for an item; some want another item besides.
struct BaoDuiHuanItemView : baozang_duihuan_listUI {
    Value shown;

    BaoDuiHuanItemView() { click(btn_exchange, &BaoDuiHuanItemView::sendExChange); }
    void dataSource(const Value& row) override {
        shown = row;
        int32_t needed = row.i("item_id"), price = row.i("jifen"), own = myself().ChoujiangJifen;
        int64_t held = needed ? heldOf(needed) : own;
        var_item.show(needed ? needed : points);
        var_item0.show(points);
        var_item1.show(row.i("cid"));
        showIf(needed != 0, jia, var_item0, lab_x2);
        lab_x1.text(MoneyUtil::getMoneyShowStr(static_cast<double>(held)) + "/" + std::to_string(needed ? 1 : price));
        lab_x1.color(held >= (needed ? 1 : price) ? Color::GREEN : Color::RED);
        lab_x2.text(MoneyUtil::getMoneyShowStr(price));
        btn_exchange.disabled(!BaozangGan::canExchange(row));
    }
    void sendExChange() {
        int32_t needed = shown.i("item_id");
        if (!MoneyUtil::haveMoenyByType(shown.d("jifen"), MoneyUtil::JIFEN, Aloud)) return;
        if (needed && !heldOf(needed)) return AlertCode(Texts::itemIsMissing);
        MessageAlert({exchanging, shown}, {.cancel = true, .id = Again::Exchange});
    }
    // The same points have brought him turns and rewards of the secret treasure.
    static Asking exchanging(const Value& row) {
        constexpr int32_t unclaimedText = 215455;
        auto exchange = [](const Value& row) {
            session<ItemDataManager>().takes(row.i("item_id"), 1);
            SendEvent(Events::s_baozangduihuan, row.i("cid"), row.i("index"));
        };
        auto [turns, rewards] = MibaoMangeMain::lapsing(row.i("jifen"));
        std::string left = turns ? std::to_string(turns) + "次转动" : "";
        if (rewards) left += (turns ? "和" : "") + std::to_string(rewards) + "个奖励";
        Deal deal{.costs = {{MoneyUtil::JIFEN, row.i("jifen")}},
                  .brings = {{row.i("cid"), 1}},
                  .note = left.empty() ? "" : language(unclaimedText, left),
                  .isEveryday = true};
        if (int32_t needed = row.i("item_id")) deal.costs.push_back({needed, 1});
        return deal.exchanging({exchange, row});
    }
};

struct BaoDuiHuanControl : BaseControl {
    BaoDuiHuanControl() {
        addEvent(Events::s_baozangduihuan,
                 [this](int32_t cid, int32_t page) { con.Send(exchangeTreasure, page, cid); });
        reply(exchangeTreasure, [] {
            SendEvent(Events::send_baozangmibao_info);  // tells what points are left
            SendEvent(Events::s_baozangduihuangan);
        });
    }
};

// What the points of the hunt buy.
struct BaoDuiHuanView : baozang_duihuanUI {
    int category = 0;

    BaoDuiHuanView() {
        list.selectHandler(then([this](int index) {
            if (index >= 0) {
                category = index;
                refresh();
            }
        }));
        addEvent(Events::jifenchange, &BaoDuiHuanView::refreshSoon);
        redrawOn(Events::updateproconts, &BaoDuiHuanView::refreshSoon);
        // Somebody else has exchanged something.
        server_.reply(treasureExchanged, [this](const std::string&, int32_t) { refreshSoon(); });
    }
    void dataSource(const Value&) override {
        std::vector<Category> categories;
        for (const std::string& name : BaozangGan::pages())
            categories.push_back({static_cast<int>(categories.size()), name});
        list.array<BaoDuihuanLabelItemView>(std::move(categories));
        list.choose(0);
    }
    void refreshSoon() {
        if (scene()) doOnce(50, &BaoDuiHuanView::refresh);
    }
    void refresh() {
        lab_jifen.text(std::to_string(myself().ChoujiangJifen));
        list1.array<BaoDuiHuanItemView>(BaozangGan::rowsOf(category));
        list.refresh();
    }

    BaseControl server_;
};

const Controller<BaoDuiHuanControl> exchanges;
const Registered<BaoDuiHuanView> baoDuiHuanView;
const OfferRow<BaoDuihuanLabelItemView> categoryRow([](const Value& told) {
    std::string name = told.s("name", told.s());
    return Category{indexOf(BaozangGan::pages(), name, std::identity()), name};
});
const OfferMember showsCategory("refresh",
                                [](BaoDuiHuanView& view, int page) { view.list.choose(page); });  // for scripts

}  // namespace
