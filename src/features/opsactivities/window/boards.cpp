// Activities in which the server draws or deals out: boards that are drawn empty, and a shop with a changing stock.
#include "choujiang_huodongUI.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "screens/widgets/Basebox.h"
#include "shenmishangdian_listUI.h"
#include "shenmishangdianUI.h"

namespace {

constexpr int32_t askToDraw = 20083, askToRefresh = 215356, askToBuy = 10039, isFree = 190019, refresh = -1;

const ActivityVO* find(int32_t id) {
    for (const ActivityVO& activity : session<ActivityControlS>().arr)
        if (activity.id == id && !activity.itemObjArr.empty()) return &activity;
    return nullptr;
}
std::string period(const ActivityVO& activity) {
    int64_t from = std::max<int64_t>(activity.awardTime, DateUtil::getOpenD());
    return DateUtil::getTimeFormat2(from * 1000, false) + " 到 " +
           DateUtil::getTimeFormat2(int64_t{activity.overTime} * 1000, false);
}
std::string ingots(int32_t count) { return MoneyUtil::getMoneyStr(count, MoneyUtil::Yuanbao); }

// The places of a ring of cells, clockwise from the upper left one.
struct Ring {
    int columns, rows;
    int size() const { return 2 * (columns + rows) - 4; }
    std::pair<int, int> at(int cell) const {
        if (cell < columns) return {cell, 0};
        if ((cell -= columns) < rows - 1) return {columns - 1, cell + 1};
        if ((cell -= rows - 1) < columns - 1) return {columns - 2 - cell, rows - 1};
        return {0, rows - 2 - (cell - (columns - 1))};
    }
};

// A ring of prizes. A light runs around it while one of them is drawn, and stops there.
class DrawBoard : public choujiang_huodongUI {
public:
    DrawBoard(Event drawn, Ring ring) : ring_(ring) {
        constexpr int width = 816, height = 470, side = 70;
        int stepX = std::min(170, (width - side) / (ring.columns - 1));
        int stepY = std::min(130, (height - side - 4) / (ring.rows - 1));
        int left = (width - side - stepX * (ring.columns - 1)) / 2;
        for (int cell = 0; cell < ring.size(); ++cell) {
            auto [column, row] = ring.at(cell);
            cells_.push_back(&pan.add<Basebox>());
            cells_.back()->setPosition(left + column * stepX, row * stepY + 4);
        }
        mark(0);
        click(btn_cj, &DrawBoard::ask);
        click(btn_sx, [this] {
            MyAlert(language(askToRefresh, ingots(row_.info3)),
                    then([this] { SendEvent("GETACTIVITY_AWARD", id_, refresh); }));
        });
        addEvent(drawn, &DrawBoard::drawn);
    }
    void dataSource(const Value& id) override {
        const ActivityVO* activity = find(id.i());
        if (!activity) return;
        id_ = activity->id, row_ = activity->itemObjArr[0];
        time.text(period(*activity)), shuoming.text(activity->desc);
        zuanshi1.text(price() ? std::to_string(price()) : language(isFree));
        zuanshi2.text(std::to_string(row_.info3));
        if (!isRolling_) showCells();
    }

private:
    int32_t price() const {
        if (row_.actNum <= 0 || row_.costs.empty()) return 0;
        return row_.costs[0].count + row_.myNum * row_.costs[0].price;
    }
    bool isDrawn(size_t cell) const {
        return cell < row_.items.size() && std::ranges::count(row_.bought, row_.items[cell].cid);
    }
    void showCells() {
        for (size_t cell = 0; cell < std::min(cells_.size(), row_.items.size()); ++cell) {
            cells_[cell]->show(std::to_string(row_.items[cell].cid), row_.items[cell].count);
            cells_[cell]->itemSelect(isDrawn(cell));
        }
    }
    void mark(size_t cell) { xuanzhong.setPosition(pan.x() + cells_[cell]->x() - 4, pan.y() + cells_[cell]->y() - 4); }
    void lock(bool on) {
        isRolling_ = on;
        btn_cj.disabled(on), btn_sx.disabled(on);
    }

    void ask() {
        if (!price()) return roll();
        if (MoneyUtil::haveyb(price()))
            MessageAlert(language(askToDraw, ingots(price())), then(&DrawBoard::roll), {.cancel = true, .id = 21});
    }
    void roll() {
        lock(true);
        left_ = 16, target_ = -1;
        doLoop(30, &DrawBoard::step);
    }
    // Cells that are empty are passed over. It asks the server while it runs, and slows down for the answer.
    void step() {
        step_ = (step_ + 1) % cells_.size();
        if (!cells_[step_]->itemSelect() || static_cast<int64_t>(step_) == target_) mark(step_);
        if (left_ > 0 && --left_ == 0) SendEvent("GETACTIVITY_AWARD", id_, 0);
        if (static_cast<int64_t>(step_) != target_) return;
        clearTimer(&DrawBoard::step);
        lock(false);
        showCells();
    }
    // None when the server refuses.
    void drawn(const std::vector<ActivityItem>& items) {
        if (!isRolling_) return;
        target_ = static_cast<int64_t>(step_);
        for (size_t cell = 0; cell < row_.items.size(); ++cell)
            if (!items.empty() && row_.items[cell].cid == items[0].cid) target_ = static_cast<int64_t>(cell);
        doLoop(40, &DrawBoard::step);
    }

    const Ring ring_;
    std::vector<Basebox*> cells_;
    ActivityItemOV row_;
    int32_t id_ = 0;
    int left_ = 0;         // steps until the server is asked
    int64_t target_ = -1;  // the cell on which it stops
    size_t step_ = 0;
    bool isRolling_ = false;
};
struct ActivityType6View : DrawBoard {
    ActivityType6View() : DrawBoard("GET_AWARD_ROLL_ITEM", {4, 3}) {}
};
struct ActivityType21View : DrawBoard {
    ActivityType21View() : DrawBoard("get_award_choujian_item", {7, 5}) {}
};

struct Entry {
    int32_t id, index;
    ActivityItem item;
    ActivityCost price;
    bool isBought;
};
struct ActivityType9ListItem : shenmishangdian_listUI {
    Entry shown{};
    Basebox& slot = add<Basebox>();

    ActivityType9ListItem() {
        slot.setPosition(item1.x(), item1.y());
        click(btn_sd, [this] {
            MyAlert(language(askToBuy, MoneyUtil::getMoneyStr(shown.price.count, shown.price.cid), shown.item.count,
                             lab_name.text()),
                    then([this] { SendEvent("GETACTIVITY_AWARD", shown.id, shown.index); }));
        });
    }
    void dataSource(const Entry& entry) {
        shown = entry;
        slot.show(std::to_string(entry.item.cid), entry.item.count);
        lab_name.text(table("item")[entry.item.cid].s("name"));
        lab_yb.text(MoneyUtil::getMoneyShowStr(entry.price.count));
        yb.skin(MoneyUtil::showMoneyIcon(entry.price.cid));
        disabled(entry.isBought);
    }
};

// Each thing is there once, until the stock changes.
struct ActivityType9View : shenmishangdianUI {
    int32_t id = 0, price = 0;

    ActivityType9View() {
        click(btn_zidong, [this] {
            MyAlert(language(askToRefresh, ingots(price)),
                    then([this] { SendEvent("GETACTIVITY_AWARD", id, refresh); }));
        });
    }
    void dataSource(const Value& wanted) override {
        const ActivityVO* activity = find(wanted.i());
        if (!activity) return;
        const ActivityItemOV& stock = activity->itemObjArr[0];
        id = activity->id, price = stock.info3;
        time.text(period(*activity)), tiaojian.text(activity->desc), lab_yb.text(std::to_string(price));
        std::vector<Entry> entries;
        for (size_t i = 0; i < std::min(stock.items.size(), stock.costs.size()); ++i)
            entries.push_back({id, static_cast<int32_t>(i), stock.items[i], stock.costs[i],
                               std::ranges::count(stock.bought, stock.items[i].cid) > 0});
        list_sd.array<ActivityType9ListItem>(std::move(entries));
    }
};

const Registered<ActivityType6View> stars;
const Registered<ActivityType21View> lottery;
const Registered<ActivityType9View> shop;

}  // namespace
