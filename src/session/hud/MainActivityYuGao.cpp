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

constexpr int32_t least = 70;  // younger players have other things to do
constexpr int32_t beforeMerge = 27, afterMerge = 29;

// An event begins: the player may go there at once.
class MainActivityYuGao : public huodongqianwangUI {
public:
    MainActivityYuGao() {
        popupCenter(false);
        UILayout::layout(*this, {Anchor::Middle, Anchor::Far, 0, 220});
        keepClearOf(*this);
        closesWithScene(*this);
        standsAside(*this);
        click(btn_quxiao, &MainActivityYuGao::end);
        click(btn_qianwang, &MainActivityYuGao::go);
        Owner& hidden = *this;  // also while something else lies there
        follow(hidden, [this] { return isLate(); }).tell([this](bool late) {
            if (late) end();
        });
    }
    void setData(const Value& row) {
        if (row.isNull()) return end();
        row_ = row;
        lab_qw.text(row.s("panel_desc"));
        lab_txt.text(fillIn(title_, {row.s("name")}));
        come();
    }
    // Only his answer ends it, or the event, and whoever has gone there has answered. A walk leaves it where it is, and
    // after a window or a fight it comes back.
    void close(const std::string& type = {}) override {
        bool isOver = type == answered || MapUtil::here() == row_.i("open");
        if (type.empty() && !isTimed() && !isOver) return;
        huodongqianwangUI::close(type);
        leaveTurn(then(&MainActivityYuGao::come));
        if (isOver) row_ = {};
        if (!row_.isNull()) come();
    }
    void end() { close(answered); }
    Value getCurrData() const { return row_; }
    void over(const Value& row) {
        if (row == row_) end();
    }

private:
    static constexpr const char* answered = "ok";
    // Nobody may have said that it is over, as while his line was lost.
    bool isLate() const {
        const Value& hours = row_["open_time"];
        return hours.size() && DateUtil::activityIsEnd(hours[0].i(), hours[1].i()) == DateUtil::Over;
    }
    // A finger that is busy in another window would go there by mistake.
    void come() {
        if (!takeTurn(Turn::News, then(&MainActivityYuGao::come), this, !isTimed())) return;
        closeOther = false;
        show();
    }
    void go() {
        Value row = row_;
        end();
        session<GameStatic>().sendes(row);
    }

    const std::string title_ = lab_txt.text();
    Value row_;
};

struct EventNotices : Owner {
    Today<std::set<int32_t>>
        offered;  // the server may tell it again and again; who has declined isn't asked twice a day

    EventNotices() { addEvent(Events::update_huodongtishi, &EventNotices::told); }

    // The servers' notices name the event that begins or ends.
    void told(int32_t notice) {
        if (myself().lvl < least) return;
        for (const Value::Field& field : table("activity").fields()) {
            const Value& row = field.value;
            bool begins = row.i("act_begin_announce") == notice, ends = row.i("act_end_announce") == notice;
            if (!begins && !ends) continue;
            if (row.i("sort") == (DateUtil::isHeOrOpen() ? beforeMerge : afterMerge)) continue;
            int32_t event = field.key.i();
            if (begins && offered->insert(event).second) session<MainActivityYuGao>().setData(row);
            if (ends) {
                offered->erase(event);
                session<MainActivityYuGao>().over(row);
            }
            return;
        }
    }
};

const Controller<EventNotices> eventNotices;
const Offer<&MainActivityYuGao::setData, &MainActivityYuGao::getCurrData> ofTheirOwn;

}  // namespace
