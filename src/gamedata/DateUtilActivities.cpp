#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"

namespace {

// Kinds of events, the "sort" of their rows.
enum { Siege = 19, Battle = 26, ArenaOfNewServers = 27, ArenaOfMergedServers = 29 };

DateUtil::Window window(const Value& row) {
    return DateUtil::activityIsEnd(row["open_time"][0].i(), row["open_time"][1].i());
}

bool isOnWeekDay(const Value& week) {
    return any(week.items(), [](const Value& day) { return day.i() == DateUtil::getwhatDay(); });
}

bool isForServer(const Value& row) {
    return row.i("sort") != (DateUtil::isHeOrOpen() ? ArenaOfNewServers : ArenaOfMergedServers);
}

bool isForPlayer(const Value& row) {
    if (row.i("sort") == Siege) return DateUtil::gongchen(row) && hasReached(row.i("level"));
    return DateUtil::isOpenFirst(row);
}

int32_t beginOf(const Value& row) { return row["open_time"][0].i(); }
bool isAllDay(const Value& row) { return !beginOf(row) && row["open_time"][1].i() >= 2359; }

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
    return now >= close ? Over : now >= open ? Running : Coming;
}
int32_t DateUtil::activityTime(int32_t open, int32_t close) {
    int32_t now = getfenZhong();
    return now < getTimeMint(open) || now >= getTimeMint(close) ? 0 : (getTimeMint(close) - now) * 60;
}
int32_t DateUtil::haveTimeNum(int32_t open, int32_t close) {
    int32_t now = getMiaoNum(), start = getTimeMint(open) * 60, end = getTimeMint(close) * 60;
    return now >= end ? 0 : now < start ? start - now : end - now;
}

bool DateUtil::isToDayOpen(const Value& week) { return !week.size() || isOnWeekDay(week); }
bool DateUtil::OpenTimeStart(const Value& row) { return isToDayOpen(row["open_week"]) && window(row) == Running; }

// On the first of its days it is on whatever the week day, from then on by its week days.
bool DateUtil::isOpenFirst(const Value& row) {
    bool isMerge = isHeOrOpen() && row["hefu_day"].size();
    const Value& days = isMerge ? row["hefu_day"] : row["kaifu_day"];
    int32_t today = isMerge ? hfDayNum() : kfDayNum() + 1, first = days[0].i();
    if (days.size() && today < first) return false;
    return (days.size() > 1 && today == first && first <= days[1].i()) || isOnWeekDay(row["open_week"]);
}

bool DateUtil::gongchen(const Value& row) {
    const Value& days = isHeOrOpen() && row["hefu_day"].size() ? row["hefu_day"] : row["kaifu_day"];
    int32_t today = openday() + 1, first = days[0].i();
    return window(row) != Over && (today == first || (today > first && isToDayOpen(row["open_week"])));
}

DateUtil::Window DateUtil::GongChengState() {
    const Value& row = table("activity")[Siege];
    if (row.isNull()) return Coming;
    Window state = window(row);
    return state == Running && !isForPlayer(row) ? Coming : state;
}

bool DateUtil::SangSiOpen() {
    const Value& battle = table("kf_battle")[Map_SangShi];
    if (battle.isNull() || isHeOrOpen() || openday() + 1 != battle.i("kaifu")) return false;
    for (const Value::Field& row : table("activity").fields())
        if (row.value.i("sort") == Battle) return window(row.value) == Coming;
    return false;
}

Value DateUtil::getBeingOpenActivityData() {
    Value latest;
    for (const Value::Field& field : table("activity").fields()) {
        const Value& row = field.value;
        bool isNews = window(row) == Running && !isAllDay(row) && isOnToday(row);
        if (isNews && (latest.isNull() || beginOf(row) >= beginOf(latest))) latest = row;
    }
    return latest;
}
