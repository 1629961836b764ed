#include "world/notices/NpcPkdaojishi.h"

#include "screens/Column.h"
#include "screens/panels/room.h"
#include "velm/App.h"

NpcPkdaojishi::NpcPkdaojishi() {
    mouseEnabled = mouseChildren = false;
    standInColumn(*this, Rank::Clock, Anchor::Near, 60);
    left_.overHandler(then([this] { close(); }));
    closesWithScene(*this);
}

void NpcPkdaojishi::updatetime(int seconds, Form form) {
    showIf(form == BeforeFight, pk1);
    showIf(form == Invincible, lab_wudi);
    App::getBottom().addChild(self());  // windows cover it
    left_.start(seconds);
}

void NpcPkdaojishi::showDigits(int64_t left) {
    auto hours = static_cast<int>(left / 3600), minutes = static_cast<int>(left / 60 % 60);
    auto seconds = static_cast<int>(left % 60);
    dao1.times1.index(hours / 10);
    dao1.times2.index(hours % 10);
    dao1.times3.index(minutes / 10);
    dao1.times4.index(minutes % 10);
    dao1.times5.index(seconds / 10);
    dao1.times6.index(seconds % 10);
}
