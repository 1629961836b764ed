#pragma once
#include <memory>
#include <string>

class Callback;
class List;
class Node3D;
class UIBase3D;
struct DevicePoint;
struct UIPoint;

// How long a new component takes no taps, in milliseconds: until the player has seen it, or has read its price.
constexpr double momentToSee = 400, momentToRead = 1000;

// Decides whether the player means a tap. The second tap of a double tap was meant for what lay there before, and so
// was a tap on a component that appears under the finger. Such taps are ignored. A "run" is a series of quick taps at
// the same place.
struct Taps {
    // The label of a button without its digits, which often are a changing count. Empty for other components. A button
    // whose label changes is treated like a new button.
    static std::string saidOn(const Node3D* part);
    // Called when `part` has appeared, shows something else than before, or now costs something. It takes no taps for
    // `toSee` milliseconds if the player taps on in the same place, or if it has appeared without a tap of his.
    static void appeared(const Node3D& part, double toSee = momentToSee);
    // Selects the next row for the player, who is done with the selected one. The buttons beside the list take no taps
    // for a moment, because a quick tap would still be meant for the previous row.
    static void moveOn(List& list, int row);
    // Called when a window begins its closing animation. wasForLeaver() is true for places that such a window has just
    // covered: a tap there isn't meant for the game world behind it.
    static void leaves(const UIBase3D& window);
    static bool wasForLeaver(const UIPoint& place);

    // Whether the player means the press of a finger on `hit`, which is null for the game world.
    static bool beginTap(const UIBase3D* hit, DevicePoint place);
    // Records a tap when the finger is lifted. `hit` is null for the game world.
    static void note(const UIBase3D* hit, DevicePoint place);
    // Called for each click. Returns whether it is the second one of a double click.
    static bool noteClick(const std::shared_ptr<UIBase3D>& hit);
    // Whether a tap at this place would continue the current run.
    static bool isInRun(DevicePoint place);
    // Called when the server's answer to the last tap has come late. The run then lasts a moment longer, because the
    // next tap may have been meant to repeat the last one.
    static void waited();

    // Calls the callback of a tapped button. If it shows or hides something, the button ignores the next quick tap,
    // which would undo that.
    static void carryOut(const UIBase3D& button, const Callback& action);

    // While a button is held it takes no taps, because the server hasn't answered the last one yet. Taps on a `quick`
    // button are counted in the meantime, and free() carries them out.
    static void hold(UIBase3D& button);
    static void free(const UIBase3D& button);
    static bool takes(const UIBase3D& hit);  // false for a held button, whose tap is counted if it is quick
    static bool isHeld(const UIBase3D& button);
    // Releases the held buttons in `row` without carrying out their counted taps. It is called when the row shows
    // another record, and when a button has shown the player that it waits.
    static void forget(const Node3D& row);
    // Forgets everything, after all components were replaced.
    static void forget();
};
