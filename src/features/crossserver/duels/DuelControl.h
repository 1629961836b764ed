#pragma once
#include "base/value.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/duels/events.h"
#include "gamedata/Scenes.h"
#include "screens/widgets/Countdown.h"

// What duels between players of all servers bring: points, which make a grade, tasks, and coins of honour.
class DuelControl : public BaseControl {
public:
    DuelControl();
    void start() override {
        con.Send(Events::S_1V1BuyShop, 0);
        con.Send(Events::S_1v1Task);
    }

    static const Value& terms();  // the duels' row
    static int64_t getJifen() { return session<KuaFuDataControl>().battle(Map_1v1).jifen; }
    int64_t getMaxJIFEN() const { return std::max<int64_t>(best_, getJifen()); }
    static std::vector<int32_t> jifenArr();  // the points that each grade begins with
    static int32_t getIndexByJifen(int64_t points);
    static std::string getStrByIndex(int32_t grade);
    static std::string getDwStrByjifen(int64_t points) { return getStrByIndex(getIndexByJifen(points)); }

    struct Task {
        int32_t id;
        const Value* row;
        int64_t overnum = 0;
        int32_t state = 0;  // 1 when its reward was taken
        bool isDue() const { return !state && overnum >= row->i("num"); }
    };
    // Of the day and of the season: first those whose reward waits, last those that are through.
    std::array<std::vector<Task>, 2> tasks;
    bool taskTishi(size_t list) const;

    int32_t money = 0;

private:
    void waitChanged();
    void callRival();
    static void showResult(int32_t result, int32_t wins);
    void tasksCame(const DuelTasks& came);

    int32_t best_ = 0;
    bool isWaiting_ = false;
    Countdown untilRival_;
};
