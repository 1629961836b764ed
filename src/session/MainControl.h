#pragma once
#include "net/BaseControl.h"
#include "session/messages.h"

// Talks with the server about things that belong to no single feature: the calendar of activities, the beginning of a
// new day, the elite monsters of the scene, and the bounties.
class MainControl : public BaseControl {
public:
    MainControl();

    int32_t bountiesDone = 0;                  // bounties that the player has finished today
    std::vector<EliteMonster> JingYingMoster;  // the elite monsters (精英怪) of the present scene
    // The elite monsters that the table "scene_elite" lists for this scene.
    std::vector<EliteMonster> listedElites() const;

private:
    void hearElites();
    void hearEscorts();
    void askForElites(std::optional<int32_t> scene);
    void zeroClear();
    void standingChanged();
    void watch();
    void elitesCame(int32_t, const std::vector<EliteMonster>& monsters, Asked<int32_t> scene);
    void bountiesCame(int32_t free, int32_t bought, int32_t done, const std::vector<Bounty>& bounties);

    int32_t today_ = 0;      // the date of the server
    int32_t eliteBack_ = 0;  // the server's time in seconds when the next elite appears again, 0 when all are alive
};
