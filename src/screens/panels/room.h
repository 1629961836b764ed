#pragma once
#include "base/Hook.h"
#include "base/listeners.h"

#include <memory>
#include <vector>

class Dialog;
class UIBase3D;
class View;

// All that is open, the lowest first: panels, those beside the world, windows without a key, questions, and what lies
// above them.
std::vector<std::shared_ptr<View>> openWindows();
// Whether it is a panel that stands for the whole screen.
bool isModule(const View& window);

// Nothing lies where it will stand, be it another window that came by itself, a question, a scene of the story or a bar
// that fills. Only the windows that the player has opened don't count, see UIopenManager::isOpenModule().
bool hasRoom(const UIBase3D& part);
// A small window that is offered keeps nobody waiting: it isn't seen as long as somebody else wants to stand there, or
// he has opened a window.
void standsAside(Dialog& window);
// No window is open, and nothing lies over the middle of the screen. Until then the game leads the player nowhere.
bool seesWorld();
// Nobody looks: what was offered goes again, from the top, until he would see the world.
void closeUncalled();

// What comes by itself waits its turn. The most important comes first, and each kind wants more quiet than the last.
enum class Turn : int8_t {
    Question,  // of others: he answers no other one
    Result,    // what he has done has brought something: there is room, also above his windows
    Story,     // no window is open
    News,
    Offer  // for a moment he has neither fought, tapped nor been led anywhere, and no time runs, as in a dungeon
};
// Whether that may come now; `isQuiet` is what else it waits for. If not, `come` is called when it may be so, and looks
// anew whether there is still something to tell:
//   if (isTaken() || !takeTurn(Turn::News, then(&VipAlert::show), this)) return;
// Without a part it is the middle that must be free.
bool takeTurn(Turn turn, const Callback& come, const UIBase3D* part = nullptr, bool isQuiet = true);
// It doesn't wait any more. True if it did.
bool leaveTurn(const Callback& come);

// What belongs to the place where it was shown closes when the player leaves that, also while it still waits its turn.
Listeners& sceneLeft();
template <class Window> void closesWithScene(Window& window) {
    sceneLeft().add(window.then([own = &window] { own->close(); }));
}

// What he does, and where he is. Whoever leads him on by itself asks for the last one as well.
inline Hook<bool()> isTimed{"isTimed"};      // time runs there
inline Hook<bool()> isInFight{"isInFight"};  // or on his way to the next one whom he fights by himself
inline Hook<bool()> isOnHisWay{"isOnHisWay"};
// Not out of a place to which no road leads back: a dungeon, a tower, a hall that he has paid for, the island of a
// boss. He has chosen to be there, and leaves by himself.
inline Hook<bool(int32_t scene)> mayBeLedTo{"mayBeLedTo"};
