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

constexpr int32_t pointsCurrency = 7;

// A page of the exchange, such as 道具.
struct Category {
    int index = 0;
    std::string name;
};
struct BaoDuihuanLabelItemView : baozang_duihuan_list2UI {
    void dataSource(const Category& category) {
        categoryLabel.text(category.name);
        followTishi(*this, width() - 26, 2, [page = category.index] { return BaozangGan::duihuanGan(page); });
    }
};

// A row with an item that the player can get for points of the treasure hunt. Some rows also take another item.
struct BaoDuiHuanItemView : baozang_duihuan_listUI {
    Value shown;

    BaoDuiHuanItemView() { click(exchangeButton, &BaoDuiHuanItemView::sendExChange); }
    // The first slot has the other item and the second one the points. Without another item the points are in the first
    // slot, and the second one is hidden.
    void dataSource(const Value& row) override {
        shown = row;
        int32_t otherItem = row.i("item_id"), points = row.i("jifen");
        int64_t held = otherItem ? heldOf(otherItem) : myself().ChoujiangJifen;
        int32_t needed = otherItem ? 1 : points;
        firstCostSlot.show(otherItem ? otherItem : pointsCurrency);
        firstCostLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(held)) + "/" + std::to_string(needed));
        firstCostLabel.color(held >= needed ? Color::GREEN : Color::RED);
        pointsSlot.show(pointsCurrency);
        pointsLabel.text(MoneyUtil::getMoneyShowStr(points));
        showIf(otherItem != 0, plusImage, pointsSlot, pointsLabel);
        broughtSlot.show(row.i("cid"));
        exchangeButton.disabled(!BaozangGan::canExchange(row));
    }
    void sendExChange() {
        int32_t otherItem = shown.i("item_id");
        if (!MoneyUtil::haveMoenyByType(shown.d("jifen"), MoneyUtil::JIFEN, Aloud)) return;
        if (otherItem && !heldOf(otherItem)) return AlertCode(Texts::itemIsMissing);
        MessageAlert({exchanging, shown}, {.cancel = true, .id = Again::Exchange});
    }
    // The question before the exchange. The points also bring turns and rewards of the secret treasure. If the player
    // would lose any of them by spending the points, the question says so.
    static Asking exchanging(const Value& row) {
        int32_t otherItem = row.i("item_id");
        std::string lost = lostBySpending(row.i("jifen"));
        constexpr int32_t unclaimedText = 215455;
        Deal deal{.costs = {{MoneyUtil::JIFEN, row.i("jifen")}},
                  .brings = {{row.i("cid"), 1}},
                  .note = lost.empty() ? "" : language(unclaimedText, lost),
                  .isEveryday = true};
        if (otherItem) deal.costs.push_back({otherItem, 1});
        auto exchange = [](const Value& row) {
            session<ItemDataManager>().takes(row.i("item_id"), 1);
            SendEvent(Events::s_baozangduihuan, row.i("cid"), row.i("index"));
        };
        return deal.exchanging({exchange, row});
    }
    // "3次转动和1个奖励", or an empty text.
    static std::string lostBySpending(int32_t points) {
        auto [turns, rewards] = MibaoMangeMain::lostBySpending(points);
        std::string text;
        if (turns) text = std::to_string(turns) + "次转动";
        if (turns && rewards) text += "和";
        if (rewards) text += std::to_string(rewards) + "个奖励";
        return text;
    }
};

// Sends exchanges to the server.
struct BaoDuiHuanControl : BaseControl {
    BaoDuiHuanControl() {
        addEvent(Events::s_baozangduihuan,
                 [this](int32_t cid, int32_t page) { con.Send(exchangeTreasure, page, cid); });
        reply(exchangeTreasure, [] {
            SendEvent(Events::send_baozangmibao_info);  // the answer has the points that are left
            SendEvent(Events::s_baozangduihuangan);
        });
    }
};

// The page on which the player exchanges points of the treasure hunt for items.
struct BaoDuiHuanView : baozang_duihuanUI {
    int category = 0;

    BaoDuiHuanView() {
        categoryList.selectHandler(then(&BaoDuiHuanView::select));
        addEvent(Events::jifenchange, &BaoDuiHuanView::refreshSoon);
        redrawOn(Events::updateproconts, &BaoDuiHuanView::refreshSoon);
        // Another player has exchanged something.
        server_.reply(treasureExchanged, [this](const std::string&, int32_t) { refreshSoon(); });
    }
    void dataSource(const Value&) override {
        std::vector<Category> categories;
        for (const std::string& name : BaozangGan::pages())
            categories.push_back({static_cast<int>(categories.size()), name});
        categoryList.array<BaoDuihuanLabelItemView>(std::move(categories));
        categoryList.choose(0);
    }
    void select(int index) {
        if (index < 0) return;
        category = index;
        refresh();
    }
    void refreshSoon() {
        if (scene()) doOnce(50, &BaoDuiHuanView::refresh);
    }
    void refresh() {
        pointsLabel.text(std::to_string(myself().ChoujiangJifen));
        offerList.array<BaoDuiHuanItemView>(BaozangGan::rowsOf(category));
        categoryList.refresh();
    }

    BaseControl server_;
};

const Controller<BaoDuiHuanControl> exchanges;
const Registered<BaoDuiHuanView> baoDuiHuanView;
const OfferRow<BaoDuihuanLabelItemView> categoryRow([](const Value& record) {
    std::string name = record.s("name", record.s());  // the record can be the name itself
    return Category{indexOf(BaozangGan::pages(), name, std::identity()), name};
});
// For scripts.
const OfferMember selectCategory("refresh", [](BaoDuiHuanView& view, int page) { view.categoryList.choose(page); });

}  // namespace
