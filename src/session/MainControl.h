#pragma once
#include "net/BaseControl.h"
#include "session/messages.h"

// What the whole session has to do with the server, and no single feature: the server's calendar, the change of the
// day, and a few lists that several windows show.
class MainControl : public BaseControl {
public:
    MainControl();

    int32_t bountiesDone = 0;                  // today
    std::vector<EliteMonster> JingYingMoster;  // of the scene, and when they come back
    // Without those that the table's row of the scene doesn't name.
    std::vector<EliteMonster> listedElites() const;

private:
    void zeroClear();
    void standingChanged();
    void watch();
    void elitesCame(int32_t, const std::vector<EliteMonster>& monsters, Asked<int32_t> scene);
    void bountiesCame(int32_t free, int32_t bought, int32_t done, const std::vector<Bounty>& bounties);

    int32_t today_ = 0;
    int32_t eliteBack_ = 0;  // the next of the scene, in seconds of the server
};
