#pragma once
#include "base/Hook.h"
#include "base/listeners.h"

class UIBase3D;

// What comes by itself waits its turn: until nothing lies where it will stand, be it another such window, a question, a
// scene of the story or a bar that fills. Only the windows that the player has opened don't count, see
// UIopenManager::isOpenModule().
// Whoever finds no room asks again in a moment:
//   if (!hasRoom(*this)) return doOnce(untilNextTurn, &VipAlert::show);
bool hasRoom(const UIBase3D& part);
inline constexpr int untilNextTurn = 300;  // milliseconds

// What belongs to the place where it was shown closes when the player leaves that, also while it still waits its turn.
Listeners& sceneLeft();
template <class Window> void closesWithScene(Window& window) {
    sceneLeft().add(window.then([own = &window] { own->close(); }));
}

// No window is open, and nothing lies over the middle of the screen. Until then the game leads the player nowhere.
bool seesWorld();

// For what wants an answer: he sees the world, and neither fights nor is led anywhere. Where time runs, as in a dungeon
// or a battle, he is never at leisure.
bool isAtLeisure();
inline Hook<bool()> isTimed{"isTimed"};      // the place where he is
inline Hook<bool()> isInFight{"isInFight"};  // or on his way to the next one whom he fights by himself
inline Hook<bool()> isOnHisWay{"isOnHisWay"};
