#pragma once
#include "net/BaseControl.h"
#include "session/messages.h"

struct OpenData;

// What the whole session has to do with the server, and no single feature: the server's calendar, the change of the
// day, and a few lists that several windows show.
class MainControl : public BaseControl {
public:
    MainControl();
    void start() override { doFrameOnce(1, &MainControl::initData); }  // once everybody is there to hear of it
    // It is midnight.
    void zeroClear();

    std::vector<EliteMonster> JingYingMoster;  // of the scene, and when they come back

private:
    void initData();
    void calendarCame(const OpenData& dates);
    void watchDay();
    void elitesCame(int32_t scene, const std::vector<EliteMonster>& monsters);
    void bountiesCame(int32_t free, int32_t bought, int32_t done, const std::vector<Bounty>& bounties);

    int64_t today_ = 0;  // some time of the day that was begun last
};
