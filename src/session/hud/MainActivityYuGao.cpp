#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Today.h"
#include "gamedata/UserData.h"
#include "huodongqianwangUI.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "velm/UILayout.h"
#include "world/map/MapUtil.h"

#include <set>

namespace {

constexpr int32_t leastLevel = 70;  // younger players have other things to do
// The column "sort" of activities that only exist before or after a merge of servers.
constexpr int32_t beforeMerge = 27, afterMerge = 29;

// The window that tells the player that an activity has begun, and offers to bring him there.
class MainActivityYuGao : public huodongqianwangUI {
public:
    // The window stands in the lower middle, and closes when the activity is over.
    MainActivityYuGao() {
        popupCenter(false);
        UILayout::layout(*this, {Anchor::Middle, Anchor::Far, 0, 220});
        keepClearOf(*this);
        closesWithScene(*this);
        standsAside(*this);
        click(cancelButton, &MainActivityYuGao::end);
        click(goButton, &MainActivityYuGao::go);
        Owner& alsoWhileHidden = *this;  // as an Owner the rule is followed even while the window is hidden
        follow(alsoWhileHidden, [this] { return isOver(); }).tell([this](bool over) {
            if (over) end();
        });
    }
    // Offers an activity, by its row in the table. Null ends the offer.
    void setData(const Value& row) {
        if (row.isNull()) return end();
        row_ = row;
        descriptionLabel.text(row.s("panel_desc"));
        titleLabel.text(fillIn(title_, {row.s("name")}));
        showWhenFree();
    }
    // The offer ends when the player has answered, has gone to the activity himself, or when the activity is over. If
    // the window is closed for another reason, it appears again later. It stays open while the player only walks.
    void close(const std::string& type = {}) override {
        bool hasEnded = type == answered || MapUtil::here() == row_.i("open");
        if (type.empty() && !isTimed() && !hasEnded) return;
        huodongqianwangUI::close(type);
        leaveTurn(then(&MainActivityYuGao::showWhenFree));
        if (hasEnded) row_ = {};
        if (!row_.isNull()) showWhenFree();
    }
    void end() { close(answered); }
    Value getCurrData() const { return row_; }
    void over(const Value& row) {
        if (row == row_) end();
    }

private:
    static constexpr const char* answered = "ok";
    // The end is also found by the clock, because the server's notice may be lost with the connection.
    bool isOver() const {
        const Value& hours = row_["open_time"];
        return hours.size() && DateUtil::activityIsEnd(hours[0].i(), hours[1].i()) == DateUtil::Over;
    }
    // Shows the window when it can't be tapped by mistake, and not in scenes with a time limit.
    void showWhenFree() {
        if (!takeTurn(Turn::News, then(&MainActivityYuGao::showWhenFree), this, !isTimed())) return;
        closeOther = false;
        show();
    }
    void go() {
        Value row = row_;
        end();
        session<GameStatic>().sendes(row);
    }

    const std::string title_ = titleLabel.text();
    Value row_;  // null when nothing is offered
};

// Hears the server's notices about activities that begin or end.
struct EventNotices : Owner {
    // The activities that were offered today. The server may send a notice several times, but each activity is offered
    // only once.
    Today<std::set<int32_t>> offered;

    EventNotices() { addEvent(Events::update_huodongtishi, &EventNotices::noticed); }

    // Finds the activity whose beginning or end the notice announces, and offers it or ends the offer.
    void noticed(int32_t notice) {
        if (myself().lvl < leastLevel) return;
        bool isServerMerged = DateUtil::isHeOrOpen();
        int32_t notToday = isServerMerged ? beforeMerge : afterMerge;
        for (const Value::Field& field : table("activity").fields()) {
            const Value& row = field.value;
            bool begins = row.i("act_begin_announce") == notice, ends = row.i("act_end_announce") == notice;
            if ((!begins && !ends) || row.i("sort") == notToday) continue;
            int32_t activity = field.key.i();
            bool isNew = begins && offered->insert(activity).second;
            if (isNew) session<MainActivityYuGao>().setData(row);
            if (ends) {
                offered->erase(activity);
                session<MainActivityYuGao>().over(row);
            }
            return;
        }
    }
};

const Controller<EventNotices> eventNotices;
const Offer<&MainActivityYuGao::setData, &MainActivityYuGao::getCurrData> ofTheirOwn;

}  // namespace
