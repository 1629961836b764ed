#pragma once
#include "screens/widgets/ClipText.h"
#include "velm/LaterOrder.h"
#include "yingxiong_zhaohuanUI.h"

// What takes a moment, and ends when the player moves: a bar fills, and then it is done.
class NewHeroZhaoHuan : public yingxiong_zhaohuanUI {
public:
    enum Kind { Summon, ChangeClass, Occupy, Build, Demolish };
    enum Ending { Ends = 1, Stays };  // whether walking away interrupts it

    NewHeroZhaoHuan();

    // Each step takes .6 seconds. While one runs, another isn't begun: false.
    bool showView(Order action, Kind kind = Summon, int steps = 3, Ending ending = Ends);
    void closeView(bool force = false);

    bool needSend = false;  // an occupation that is given up is told to the server

private:
    void step();
    void watch();
    void fill();

    ClipText& digits_ = add<ClipText>(clip_daojishi.skin());
    LaterOrder action_;
    int left_ = 0, begun_ = 0;
    Kind kind_ = Summon;
    Ending ending_ = Ends;
    bool isShown_ = false, stands_ = false;
};
