#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"

namespace {

// Kinds of activities: the values of the column "sort" in the table "activity". The arena has two rows, one for merged
// servers and one for all others.
enum { Siege = 19, Battle = 26, ArenaOfNewServers = 27, ArenaOfMergedServers = 29 };

DateUtil::Window window(const Value& row) {
    return DateUtil::activityIsEnd(row["open_time"][0].i(), row["open_time"][1].i());
}

bool isOnWeekDay(const Value& week) {
    return any(week.items(), [](const Value& day) { return day.i() == DateUtil::getwhatDay(); });
}

bool isForServer(const Value& row) {
    int32_t otherArena = DateUtil::isHeOrOpen() ? ArenaOfNewServers : ArenaOfMergedServers;
    return row.i("sort") != otherArena;
}

bool isForPlayer(const Value& row) {
    if (row.i("sort") == Siege) return DateUtil::gongchen(row) && hasReached(row.i("level"));
    return DateUtil::isOpenFirst(row);
}

int32_t beginOf(const Value& row) { return row["open_time"][0].i(); }
bool isAllDay(const Value& row) {
    constexpr int32_t lastMinute = 2359;
    return !beginOf(row) && row["open_time"][1].i() >= lastMinute;
}

// Whether an activity counts its days from the merge of the server, and not from its opening.
bool countsFromMerge(const Value& row) { return DateUtil::isHeOrOpen() && row["hefu_day"].size(); }
// Returns the first and the last day on which an activity takes place, counted from the opening or the merge of the
// server.
const Value& daysOf(const Value& row) { return countsFromMerge(row) ? row["hefu_day"] : row["kaifu_day"]; }

}  // namespace

bool DateUtil::isOnToday(const Value& row) { return isForServer(row) && isForPlayer(row); }

int32_t DateUtil::getfenZhong() { return getMiaoNum() / 60; }
int32_t DateUtil::getMiaoNum() {
    Calendar date = GlobalConfig::getDate();
    return date.hours * 3600 + date.minutes * 60 + date.seconds;
}

DateUtil::Window DateUtil::activityIsEnd(int32_t open, int32_t close) {
    Calendar date = GlobalConfig::getDate();
    int32_t now = date.hours * 100 + date.minutes;
    if (now >= close) return Over;
    return now >= open ? Running : Coming;
}
int32_t DateUtil::activityTime(int32_t open, int32_t close) {
    int32_t now = getfenZhong();
    bool isRunning = now >= getTimeMint(open) && now < getTimeMint(close);
    return isRunning ? (getTimeMint(close) - now) * 60 : 0;
}
int32_t DateUtil::haveTimeNum(int32_t open, int32_t close) {
    int32_t now = getMiaoNum();
    int32_t start = getTimeMint(open) * 60;
    int32_t end = getTimeMint(close) * 60;
    if (now >= end) return 0;
    return now < start ? start - now : end - now;
}

bool DateUtil::isToDayOpen(const Value& week) { return !week.size() || isOnWeekDay(week); }
bool DateUtil::OpenTimeStart(const Value& row) { return isToDayOpen(row["open_week"]) && window(row) == Running; }

// Each activity has a first day, counted from the opening or the merge of the server, and a list of week days. It takes
// place on the first day whatever week day that is, and afterwards on the days in the list.
bool DateUtil::isOpenFirst(const Value& row) {
    const Value& days = daysOf(row);
    int32_t today = countsFromMerge(row) ? hfDayNum() : kfDayNum() + 1;
    int32_t first = days[0].i();
    if (days.size() && today < first) return false;
    bool isFirstDay = days.size() > 1 && today == first && first <= days[1].i();
    return isFirstDay || isOnWeekDay(row["open_week"]);
}

bool DateUtil::gongchen(const Value& row) {
    int32_t today = openday() + 1;
    int32_t first = daysOf(row)[0].i();
    bool isToday = today == first || (today > first && isToDayOpen(row["open_week"]));
    return isToday && window(row) != Over;
}

DateUtil::Window DateUtil::GongChengState() {
    const Value& row = table("activity")[Siege];
    if (row.isNull()) return Coming;
    Window state = window(row);
    bool isWithoutPlayer = state == Running && !isForPlayer(row);
    return isWithoutPlayer ? Coming : state;
}

bool DateUtil::SangSiOpen() {
    const Value& battle = table("kf_battle")[Map_SangShi];
    bool isToday = !battle.isNull() && !isHeOrOpen() && openday() + 1 == battle.i("kaifu");
    if (!isToday) return false;
    for (const Value::Field& row : table("activity").fields())
        if (row.value.i("sort") == Battle) return window(row.value) == Coming;
    return false;
}

Value DateUtil::getBeingOpenActivityData() {
    Value latest;
    for (const Value::Field& field : table("activity").fields()) {
        const Value& row = field.value;
        if (window(row) != Running || isAllDay(row) || !isOnToday(row)) continue;
        if (latest.isNull() || beginOf(row) >= beginOf(latest)) latest = row;
    }
    return latest;
}
