#pragma once
#include "screens/widgets/ClipText.h"
#include "velm/LaterOrder.h"
#include "yingxiong_zhaohuanUI.h"

// A progress bar for actions that take some seconds, such as summoning a hero (召唤英雄) or changing the class. At its
// end the action is carried out. If the player's role moves or fights, the action is cancelled.
class NewHeroZhaoHuan : public yingxiong_zhaohuanUI {
public:
    enum Kind { Summon, ChangeClass, Occupy, Build, Demolish };
    // Whether a movement cancels the action.
    enum Ending { Ends = 1, Stays };

    NewHeroZhaoHuan();

    // Begins the progress bar, which lasts .6 seconds for each step. Returns false if another one is running.
    bool showView(Order action, Kind kind = Summon, int steps = 3, Ending ending = Ends);
    // Cancels the action. Without `force` nothing happens.
    void closeView(bool force = false);

    bool needSend = false;  // the server must be told if the player gives up an occupation (占领)

private:
    void step();
    void watch();
    void fill();

    ClipText& digits_ = add<ClipText>(countdownClip.skin());
    LaterOrder action_;
    int stepsLeft_ = 0, stepsBegun_ = 0;
    Kind kind_ = Summon;
    Ending ending_ = Ends;
    bool isShown_ = false;
    bool hasStopped_ = false;  // the role has stood still since the beginning, so a movement is a new one
};
