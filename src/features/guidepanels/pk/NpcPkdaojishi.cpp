/*
 * Shows a countdown as six digits near the top of the stage; a repeating tick lowers it and
 * finally closes the window.
 */
#include "features/guidepanels/pk/NpcPkdaojishi.h"

#include "app/App.h"
#include "session/session.h"
#include "velm/StageObj.h"

NpcPkdaojishi::NpcPkdaojishi() {
    mouseEnabled = mouseChildren = false;
    addEvent("minmapChangeid", [this](int32_t) { close(); });
}

void NpcPkdaojishi::updatetime(int seconds, Form form) {
    showIf(form == BeforeFight, pk1);
    timerTime_ = seconds;
    setPosition((StageObj::stageWidth() - width()) / 2, 90);
    App::addChild(std::static_pointer_cast<Node3D>(self()));
    tick();
    if (timerTime_ > 0) doLoop(1000, &NpcPkdaojishi::tick);
}

void NpcPkdaojishi::close(const std::string& type) {
    // Ends the loop too, so no tick reaches a closed window.
    clearTimer(&NpcPkdaojishi::tick);
    PKdaojishiUI::close(type);
}

void NpcPkdaojishi::tick() {
    // Zero is never drawn: the tick after 1 closes.
    if (timerTime_ <= 0) return close();
    showDigits();
    --timerTime_;
}

void NpcPkdaojishi::showDigits() {
    // For example, 3725 gives 1, 2 and 5, drawn as 01 02 05.
    int hours = timerTime_ / 3600, minutes = timerTime_ / 60 % 60, seconds = timerTime_ % 60;
    dao1.times1.index(hours / 10), dao1.times2.index(hours % 10);
    dao1.times3.index(minutes / 10), dao1.times4.index(minutes % 10);
    dao1.times5.index(seconds / 10), dao1.times6.index(seconds % 10);
}
