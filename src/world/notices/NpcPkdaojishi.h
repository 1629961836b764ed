#pragma once
#include "PKdaojishiUI.h"
#include "screens/widgets/Countdown.h"

// The large countdown in the upper part of the screen. It closes when it has ended:
//   session<NpcPkdaojishi>().updatetime(seconds);
class NpcPkdaojishi : public PKdaojishiUI {
public:
    // The text above the countdown: "PK" before a fight begins, no text, or that the player is invincible.
    enum Form { BeforeFight, Clock, Invincible };
    NpcPkdaojishi();
    void updatetime(int seconds, Form form = BeforeFight);
    void removedFromStage() override { left_.stop(); }

private:
    void showDigits(int64_t left);

    Countdown left_{then(&NpcPkdaojishi::showDigits)};
};
