// Activities in which the server draws or deals out: boards that are drawn empty, and a shop with a changing stock.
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

constexpr int32_t refresh = -1;

// What a board or a shop has. Nothing when it is over, which he is told.
const ActivityItemOV* stockOf(int32_t board) {
    const ActivityVO* activity = session<ActivityControlS>().withId(board);
    if (activity && !activity->itemObjArr.empty()) return &activity->itemObjArr[0];
    alertLanguage(Texts::ended);
    return nullptr;
}
// `end` is when that changes by itself, as he has seen it; 0 for never.
Asking renewing(int32_t board, int32_t end) {
    const ActivityItemOV* stock = stockOf(board);
    if (!stock) return {};
    return renewal(end && stock->actNum != end, {MoneyUtil::Yuanbao, stock->info3},
                   {Events::GETACTIVITY_AWARD, board, refresh});
}

// A ring of prizes that is drawn empty, one by one.
class DrawBoard : public ActivityPage<choujiang_huodongUI> {
public:
    DrawBoard(EventOf<std::vector<DrawnItem>, std::optional<int32_t>> drawn, PrizeRing::Shape shape,
              RunningLight::Pace pace)
        : ring_(pan.add<PrizeRing>(shape, pace)) {
        ring_.light.stopHandler(then(&DrawBoard::showCells));
        click(btn_cj, &DrawBoard::ask);
        click(btn_sx, [this] { MyAlert({renewing, activity.id, isStars() ? row_.actNum : 0}, beforeRenewal); });
        addEvent(Events::drawAgreed, &DrawBoard::roll);
        addEvent(drawn, &DrawBoard::drawn);
    }
    void removedFromStage() override { ring_.light.cancel(false); }

private:
    void redraw() override {
        if (activity.itemObjArr.empty()) return;
        row_ = activity.itemObjArr[0];
        if (!row_.myNum) row_.bought.clear();  // a board that begins anew
        tou.show(activity);
        int32_t price = priceOf(row_, isStars());
        zuanshi1.text(price ? std::to_string(price) : language(Texts::freeOfCharge));
        showIf(price > 0, yuanbao1);
        zuanshi2.text(std::to_string(row_.info3));
        showIf(isStars(), sx);
        showIf(!isStars(), baoxiang);
        zhong.y(isStars() ? 0 : 36);  // the chest stands above the rest
        if (isStars()) renewal_.start(GlobalConfig::daojishi(row_.actNum));
        if (!ring_.light.isRunning()) showCells();
    }
    bool isStars() const { return activity.type == ActivityVO::Stars; }
    static int32_t priceOf(const ActivityItemOV& row, bool isStars) {
        bool isFree = !isStars && row.actNum <= 0;  // the first one of a day
        return isFree || row.costs.empty() ? 0 : row.costs[0].count + row.myNum * row.costs[0].price;
    }
    void showCells() {
        lock(false);
        for (size_t cell = 0; cell < std::min(ring_.cells().size(), row_.items.size()); ++cell) {
            const ItemCount& item = row_.items[cell];
            ring_.cells()[cell]->show(item.cid, item.count);
            ring_.tick(cell, has(row_.bought, item.cid));
        }
    }
    void lock(bool on) {
        btn_cj.disabled(on);
        btn_sx.disabled(on);
    }

    void ask() {
        MessageAlert({drawing, activity.id, isStars()}, {.cancel = true, .id = isStars() ? 0 : Again::Board});
    }
    static Asking drawing(int32_t board, bool isStars) {
        const ActivityItemOV* row = stockOf(board);
        if (!row) return {};
        Order draw{Events::GETACTIVITY_AWARD, board, 0};
        return paying({MoneyUtil::Yuanbao, priceOf(*row, isStars)}, language(Texts::askToDraw),
                      {Events::drawAgreed, draw});
    }
    // The light of the stars waits for the answer.
    void roll(const Order& draw) {
        lock(true);
        isStars() ? draw() : ring_.light.start(draw);
    }
    // None when the server refuses. Another board of this kind may lie open by now.
    void drawn(const std::vector<DrawnItem>& items, std::optional<int32_t> board) {
        if (board.value_or(activity.id) != activity.id) return;
        int cell = items.empty() ? RunningLight::none : indexOf(row_.items, items[0].id, &ItemCount::cid);
        if (!isStars()) return ring_.light.won(cell);
        bool isLast = row_.myNum + 1 >= std::ssize(row_.items);
        if (cell == RunningLight::none || isLast) return showCells();  // a new board comes after the last one
        lock(true);  // what was told before the answer may have unlocked it
        ring_.light.startTo(cell);
    }

    PrizeRing& ring_;
    Countdown renewal_{sx, DateUtil::getPeriodTimes};
    ActivityItemOV row_;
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

struct Entry {
    int32_t id, index;
    ItemCount item;
    ActivityCost price;
    bool isBought;
};
struct ActivityType9ListItem : shenmishangdian_listUI {
    Entry shown{};

    ActivityType9ListItem() {
        click(btn_sd, [this] { MyAlert({buyingFrom, shown.id, shown.index, shown.item.cid}); });
    }
    void dataSource(const Entry& entry) {
        shown = entry;
        item1.show(entry.item.cid, entry.item.count);
        lab_name.text(table("item")[entry.item.cid].s("name"));
        lab_yb.text(MoneyUtil::getMoneyShowStr(entry.price.count));
        yb.skin(MoneyUtil::showMoneyIcon(entry.price.cid));
        disabled(entry.isBought);
    }
    void dataSource(const Value& row) override {  // in a list of a script
        dataSource(Entry{row.i("id"),
                         row.i("index"),
                         {row.i("item"), row.i("itemnum")},
                         {row.i("mtype"), row.i("money")},
                         row.i("byitem") > 0});
    }
};

// Each thing is there once, until the stock changes.
struct ActivityType9View : ActivityPage<shenmishangdianUI> {
    Countdown renewal{sy_mf, DateUtil::getPeriodTimes};

    ActivityType9View() {
        click(btn_zidong, [this] {
            if (!activity.itemObjArr.empty())
                MyAlert({renewing, activity.id, activity.itemObjArr[0].actNum}, beforeRenewal);
        });
    }
    void redraw() override {
        if (activity.itemObjArr.empty()) return;
        const ActivityItemOV& stock = activity.itemObjArr[0];
        tou.show(activity);
        lab_yb.text(std::to_string(stock.info3));
        renewal.start(GlobalConfig::daojishi(stock.actNum));
        std::vector<Entry> entries;
        for (size_t i = 0; i < std::min(stock.items.size(), stock.costs.size()); ++i)
            entries.push_back({activity.id, static_cast<int32_t>(i), stock.items[i], stock.costs[i],
                               std::ranges::count(stock.bought, stock.items[i].cid) > 0});
        list_sd.array<ActivityType9ListItem>(std::move(entries));
    }
};

const ActivityTab<ActivityType6View> stars(ActivityVO::Stars);
const ActivityTab<ActivityType21View> lotteryTab(ActivityVO::Lottery);
const ActivityTab<ActivityType9View> shop(ActivityVO::Shop);

}  // namespace
