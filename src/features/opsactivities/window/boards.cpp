// Activities with items that each player can get once: boards of prizes, which are drawn by lot, and a shop.
#include "choujiang_huodongUI.h"
#include "config/GlobalConfig.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "features/opsactivities/window/PrizeRing.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "screens/alerts/renewal.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/events.h"
#include "shenmishangdian_listUI.h"
#include "shenmishangdianUI.h"

namespace {

constexpr int32_t renewalRow = -1;  // a claim of this row pays for new prizes or goods

// The items of a board or shop. Null if the activity is over, and then the player is told so.
const ActivityItemOV* stockOf(int32_t board) {
    const ActivityVO* activity = session<ActivityControlS>().withId(board);
    if (activity && !activity->itemObjArr.empty()) return &activity->itemObjArr[0];
    alertLanguage(Texts::ended);
    return nullptr;
}
// The question before the player pays for new prizes or goods. `shownEnd` is the time of the next free renewal that the
// window has shown, or 0 if there are no free ones. If it has changed, a free renewal has just taken place.
Asking renewing(int32_t board, int32_t shownEnd) {
    const ActivityItemOV* stock = stockOf(board);
    if (!stock) return {};
    bool isRenewed = shownEnd && stock->actNum != shownEnd;
    return renewal(isRenewed, {MoneyUtil::Yuanbao, stock->info3}, {Events::GETACTIVITY_AWARD, board, renewalRow});
}

// A page with a ring of prizes. Each draw removes one of them, and the last draw brings a new board. There are two
// kinds: the board of stars, which is renewed each day, and the lottery, whose first draw of the day is free.
class DrawBoard : public ActivityPage<choujiang_huodongUI> {
public:
    // `drawn` is the event with the answer to a draw.
    DrawBoard(EventOf<std::vector<DrawnItem>, std::optional<int32_t>> drawn, PrizeRing::Shape shape,
              RunningLight::Pace pace)
        : ring_(ringBox.add<PrizeRing>(shape, pace)) {
        ring_.light.stopHandler(then(&DrawBoard::showCells));
        click(drawButton, &DrawBoard::ask);
        click(renewButton, [this] { MyAlert({renewing, activity.id, isStars() ? row_.actNum : 0}, beforeRenewal); });
        addEvent(Events::drawAgreed, &DrawBoard::startDraw);
        addEvent(drawn, &DrawBoard::showDrawn);
    }
    void removedFromStage() override { ring_.light.cancel(false); }

private:
    // Shows the prices of a draw and of new prizes. The board of stars also shows when it is renewed for free, and the
    // lottery has the picture of a chest.
    void redraw() override {
        if (activity.itemObjArr.empty()) return;
        row_ = activity.itemObjArr[0];
        bool isNewBoard = !row_.myNum;
        if (isNewBoard) row_.bought.clear();
        activityHead.show(activity);
        int32_t price = priceOf(row_, isStars());
        drawPriceLabel.text(price ? std::to_string(price) : language(Texts::freeOfCharge));
        showIf(price > 0, drawPriceIcon);
        renewalPriceLabel.text(std::to_string(row_.info3));
        showIf(isStars(), renewalTimeLabel);
        showIf(!isStars(), chestImage);
        constexpr int chestHeight = 36;  // the other parts stand below the chest
        centerBox.y(isStars() ? 0 : chestHeight);
        if (isStars()) renewal_.start(GlobalConfig::daojishi(row_.actNum));
        if (!ring_.light.isRunning()) showCells();
    }
    bool isStars() const { return activity.type == ActivityVO::Stars; }
    // The price of the next draw in ingots. It rises with each draw. `actNum` of the lottery is 0 until the free draw
    // of the day was made.
    static int32_t priceOf(const ActivityItemOV& row, bool isStars) {
        bool isFree = !isStars && row.actNum <= 0;
        if (isFree || row.costs.empty()) return 0;
        int32_t firstPrice = row.costs[0].count, rise = row.costs[0].price;
        return firstPrice + row.myNum * rise;
    }
    void showCells() {
        lockButtons(false);
        for (size_t cell = 0; cell < std::min(ring_.cells().size(), row_.items.size()); ++cell) {
            const ItemCount& item = row_.items[cell];
            ring_.cells()[cell]->show(item.cid, item.count);
            ring_.tick(cell, has(row_.bought, item.cid));
        }
    }
    void lockButtons(bool on) {
        drawButton.disabled(on);
        renewButton.disabled(on);
    }

    void ask() {
        MessageAlert({drawing, activity.id, isStars()}, {.cancel = true, .id = isStars() ? 0 : Again::Board});
    }
    // The question before a draw.
    static Asking drawing(int32_t board, bool isStars) {
        const ActivityItemOV* row = stockOf(board);
        if (!row) return {};
        Order draw{Events::GETACTIVITY_AWARD, board, 0};
        return paying({MoneyUtil::Yuanbao, priceOf(*row, isStars)}, language(Texts::askToDraw),
                      {Events::drawAgreed, draw});
    }
    // The player has agreed to pay. On the board of stars the light starts when the server has drawn the prize. In the
    // lottery it starts at once, and sends the order itself.
    void startDraw(const Order& draw) {
        lockButtons(true);
        if (isStars()) draw();
        else ring_.light.start(draw);
    }
    // Lets the light run to the prize. `items` is empty when the server has refused the draw. `board` is the id of the
    // activity in which the player has drawn: the page may already show another one.
    void showDrawn(const std::vector<DrawnItem>& items, std::optional<int32_t> board) {
        if (board.value_or(activity.id) != activity.id) return;
        int cell = items.empty() ? RunningLight::none : indexOf(row_.items, items[0].id, &ItemCount::cid);
        if (!isStars()) return ring_.light.won(cell);
        bool isLast = row_.myNum + 1 >= std::ssize(row_.items);
        if (cell == RunningLight::none || isLast) return showCells();  // a new board comes after the last prize
        lockButtons(true);  // redraw() may have unlocked them before the answer came
        ring_.light.startTo(cell);
    }

    PrizeRing& ring_;
    Countdown renewal_{renewalTimeLabel, DateUtil::getPeriodTimes};
    ActivityItemOV row_;  // the board
};
struct ActivityType6View : DrawBoard {
    ActivityType6View()
        : DrawBoard(Events::GET_AWARD_ROLL_ITEM, {4, 3, 470, 320}, {.fast = 30, .slow = 100, .least = 5, .ask = 0}) {}
};
struct ActivityType21View : DrawBoard {
    ActivityType21View()
        : DrawBoard(Events::get_award_choujian_item, {7, 5, 680, 448},
                    {.fast = 30, .slow = 40, .least = 15, .ask = 15}) {}
};

// An item in the shop. `id` is the shop, `index` the item's place in it.
struct ShopEntry {
    int32_t id, index;
    ItemCount item;
    ActivityCost price;
    bool isBought;
};
struct ActivityType9ListItem : shenmishangdian_listUI {
    ShopEntry shown{};

    ActivityType9ListItem() {
        click(btn_sd, [this] { MyAlert({buyingFrom, shown.id, shown.index, shown.item.cid}); });
    }
    void dataSource(const ShopEntry& entry) {
        shown = entry;
        item1.show(entry.item.cid, entry.item.count);
        lab_name.text(table("item")[entry.item.cid].s("name"));
        lab_yb.text(MoneyUtil::getMoneyShowStr(entry.price.count));
        yb.skin(MoneyUtil::showMoneyIcon(entry.price.cid));
        disabled(entry.isBought);
    }
    void dataSource(const Value& row) override {  // called when a script's list has this row
        ItemCount item{row.i("item"), row.i("itemnum")};
        ActivityCost price{row.i("mtype"), row.i("money")};
        dataSource(ShopEntry{row.i("id"), row.i("index"), item, price, row.i("byitem") > 0});
    }
};

// The page of a shop in which each item can be bought once. The goods are renewed from time to time.
struct ActivityType9View : ActivityPage<shenmishangdianUI> {
    Countdown renewal{renewalTimeLabel, DateUtil::getPeriodTimes};

    ActivityType9View() {
        click(renewButton, [this] {
            if (!activity.itemObjArr.empty())
                MyAlert({renewing, activity.id, activity.itemObjArr[0].actNum}, beforeRenewal);
        });
    }
    // Shows the goods, the price of new goods, and when they are renewed for free.
    void redraw() override {
        if (activity.itemObjArr.empty()) return;
        const ActivityItemOV& stock = activity.itemObjArr[0];
        activityHead.show(activity);
        renewalPriceLabel.text(std::to_string(stock.info3));
        renewal.start(GlobalConfig::daojishi(stock.actNum));
        std::vector<ShopEntry> entries;
        for (size_t i = 0; i < std::min(stock.items.size(), stock.costs.size()); ++i) {
            bool isBought = has(stock.bought, stock.items[i].cid);
            entries.push_back({activity.id, static_cast<int32_t>(i), stock.items[i], stock.costs[i], isBought});
        }
        goodsList.array<ActivityType9ListItem>(std::move(entries));
    }
};

const ActivityTab<ActivityType6View> stars(ActivityVO::Stars);
const ActivityTab<ActivityType21View> lotteryTab(ActivityVO::Lottery);
const ActivityTab<ActivityType9View> shop(ActivityVO::Shop);

}  // namespace
