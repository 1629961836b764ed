#pragma once
#include <memory>
#include <string>

class Callback;
class List;
class Node3D;
class UIBase3D;
struct DevicePoint;
struct UIPoint;

constexpr double momentToSee = 400, momentToRead = 1000;  // milliseconds; a price is read, also by who taps on and on

// What a tap means is decided here. A double tap is one tap, and nobody means what has only just come under his finger:
// a second tap was still for what was there, and of what comes by itself he knows nothing for a moment.
struct Taps {
    // What a button does, by its words; numbers in them only count something. One that says something else by itself
    // has only just come.
    static std::string saidOn(const Node3D* part);
    // For who shows something else than before, or has become dear.
    static void appeared(const Node3D& part, double toSee = momentToSee);
    // He is through with the row that was chosen, and the next one is chosen for him: what stands beside the list is
    // still for the last one.
    static void moveOn(List& list, int row);
    // It is seen on its way out: until then no tap on the place where it stood is for the ground behind it.
    static void leaves(const UIBase3D& window);
    static bool wasForLeaver(const UIPoint& place);

    // A finger comes down on a component, or on the ground when there is none.
    static bool isMeant(const UIBase3D* hit, DevicePoint place);
    // It was lifted there.
    static void note(const UIBase3D* hit, DevicePoint place);
    // Hears of each click, and says whether it makes the last one a double click.
    static bool isDouble(const std::shared_ptr<UIBase3D>& hit);
    // He taps on and on at this place.
    static bool isInRun(DevicePoint place);
    // What his last tap was for has come late: a tap in the next moment still belongs to that one.
    static void waited();

    // What a button shows or hides he sees first: the next tap would take it back.
    static void carryOut(const UIBase3D& button, const Callback& action);

    // It takes no tap until what the last one has set going has ended. Quick ones count then.
    static void hold(UIBase3D& button);
    static void free(const UIBase3D& button);
    static bool takes(const UIBase3D& hit);
    static bool isHeld(const UIBase3D& button);
    // This shows something else now, or that it waits: what was tapped in there is over.
    static void forget(const Node3D& row);
    // After the tree was replaced.
    static void forget();
};
