#pragma once
#include "base/value.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/duels/events.h"
#include "gamedata/Scenes.h"
#include "screens/widgets/Countdown.h"

// Duels between players of all servers. They bring the player points, which decide his grade, tasks with rewards, and
// coins of honour for the duels' shop.
class DuelControl : public BaseControl {
public:
    DuelControl();
    void start() override {
        con.Send(Events::S_1V1BuyShop, 0);
        con.Send(Events::S_1v1Task);
    }

    static const Value& terms();  // the rules of duels, a row of the table "kf_battle"
    static int64_t getJifen() { return session<KuaFuDataControl>().battle(Map_1v1).jifen; }  // the player's points
    int64_t getMaxJIFEN() const { return std::max<int64_t>(mostPointsEver_, getJifen()); }   // the most ever
    static std::vector<int32_t> jifenArr();           // the points that are needed for each grade, the lowest first
    static int32_t getIndexByJifen(int64_t points);   // the grade for these points; 0 is the lowest
    static std::string getStrByIndex(int32_t grade);  // the name of a grade
    static std::string getDwStrByjifen(int64_t points) { return getStrByIndex(getIndexByJifen(points)); }

    struct Task {
        int32_t id;
        const Value* row;
        int64_t overnum = 0;  // the player's progress
        int32_t state = 0;    // 1 when he has claimed the reward
        bool isDue() const { return !state && overnum >= row->i("num"); }
    };
    // The tasks of the day and those of the season. In both lists the tasks whose reward can be claimed stand first,
    // and those whose reward was claimed stand last.
    std::array<std::vector<Task>, 2> tasks;
    bool taskTishi(size_t list) const;  // whether a reward in this list can be claimed

    int32_t money = 0;  // the player's coins of honour

private:
    void waitChanged();
    void callRival();
    static void showResult(int32_t result, int32_t wins);
    void tasksCame(const DuelTasks& came);

    int32_t mostPointsEver_ = 0;
    bool isWaiting_ = false;
    Countdown untilRival_;  // until the player gets an opponent that the game controls
};
