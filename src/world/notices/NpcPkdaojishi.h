#pragma once
#include "PKdaojishiUI.h"
#include "screens/widgets/Countdown.h"

// The large clock above the scene: session<NpcPkdaojishi>().updatetime(seconds). It closes by itself.
class NpcPkdaojishi : public PKdaojishiUI {
public:
    enum Form { BeforeFight, Clock, Invincible };
    NpcPkdaojishi();
    void updatetime(int seconds, Form form = BeforeFight);
    void removedFromStage() override { left_.stop(); }

private:
    void showDigits(int64_t left);

    Countdown left_{then(&NpcPkdaojishi::showDigits)};
};
