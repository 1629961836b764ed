/*
 * Shows a countdown as six digits, with a text above it that depends on the form. updatetime puts
 * it on the stage and starts the countdown, which passes the seconds left to showDigits and closes
 * the clock at its end.
 */
#include "world/notices/NpcPkdaojishi.h"

#include "screens/Column.h"
#include "screens/panels/room.h"
#include "velm/App.h"

NpcPkdaojishi::NpcPkdaojishi() {
    mouseEnabled = mouseChildren = false;
    constexpr double belowEdge = 60;
    standInColumn(*this, Rank::Clock, Anchor::Near, belowEdge);
    left_.overHandler(then([this] { close(); }));
    closesWithScene(*this);
}

void NpcPkdaojishi::updatetime(int seconds, Form form) {
    showIf(form == BeforeFight, fightImage);
    showIf(form == Invincible, invincibleLabel);
    App::getBottom().addChild(self());  // windows cover it
    left_.start(seconds);
}

// For example, 3725 seconds give 1 hour, 2 minutes and 5 seconds, so the clips get 0 1 0 2 0 5.
// The first clip gets a single digit only below 100 hours.
void NpcPkdaojishi::showDigits(int64_t left) {
    auto hours = static_cast<int>(left / 3600), minutes = static_cast<int>(left / 60 % 60);
    auto seconds = static_cast<int>(left % 60);
    clockView.digitClip1.index(hours / 10);
    clockView.digitClip2.index(hours % 10);
    clockView.digitClip3.index(minutes / 10);
    clockView.digitClip4.index(minutes % 10);
    clockView.digitClip5.index(seconds / 10);
    clockView.digitClip6.index(seconds % 10);
}
