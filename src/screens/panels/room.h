#pragma once
#include "base/Hook.h"
#include "base/listeners.h"

#include <memory>
#include <vector>

class Dialog;
class UIBase3D;
class View;

// All open windows, from the lowest to the topmost. This includes panels, questions and windows without a key.
std::vector<std::shared_ptr<View>> openWindows();
// Whether a window is a panel that takes the place of the whole main screen, such as the bag.
bool isModule(const View& window);

// Whether a window that opens by itself would cover nothing important: no other such window, no question, no scene of
// the story and no progress bar. It may cover panels that the player has opened. Callers that don't want that also ask
// UIopenManager::isOpenModule().
bool hasRoom(const UIBase3D& part);
// Hides a small window that the game has opened by itself, as long as something else needs its place or a panel is
// open.
void standsAside(Dialog& window);
// Whether the player sees the game world: no panel is open, and nothing covers the middle of the screen.
bool seesWorld();
// Closes windows that the game has opened by itself, from the topmost down, until the player sees the world. The game
// calls this when he hasn't reacted to them.
void closeUncalled();

// The kinds of windows that the game opens without a request of the player, the most important first. Each kind waits
// for the conditions of all kinds before it, and for its own.
enum class Turn : int8_t {
    Question,  // of another player: waits until no other question is open
    Result,    // of something that the player has done: waits for room, but may cover his panels
    Story,     // waits until no panel is open
    News,      // waits until no finger touches the screen
    Offer      // waits until the player has been idle for a moment, in a place without a time limit
};
// Whether something may be shown now. If not, it is put into a queue, and `come` is called when it may be its turn. The
// callback then has to check again whether there is still something to show:
//   if (isTaken() || !takeTurn(Turn::News, then(&VipAlert::show), this)) return;
// `part` is the window that needs room; for null the middle of the screen has to be free. `isQuiet` is a further
// condition of the caller.
bool takeTurn(Turn turn, const Callback& come, const UIBase3D* part = nullptr, bool isQuiet = true);
// Removes a callback from the queue. Returns false when it wasn't waiting.
bool leaveTurn(const Callback& come);

// Is called when the player leaves a scene.
Listeners& sceneLeft();
// Closes a window when the player leaves the scene in which it was opened.
template <class Window> void closesWithScene(Window& window) {
    sceneLeft().add(window.then([own = &window] { own->close(); }));
}

// Functions that tell what the player is doing. They are implemented in the code of the game world.
inline Hook<bool()> isTimed{"isTimed"};        // the present scene has a time limit
inline Hook<bool()> isInFight{"isInFight"};    // also between two monsters, while he fights automatically
inline Hook<bool()> isOnHisWay{"isOnHisWay"};  // the game leads him to a goal
// Whether the game may lead the player to this scene without asking him. It may not lead him out of a place to which he
// can't simply return: a dungeon, a tower, a hall that he has paid for, or the island of a boss.
inline Hook<bool(int32_t scene)> mayBeLedTo{"mayBeLedTo"};
