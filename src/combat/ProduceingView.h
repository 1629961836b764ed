#pragma once
#include "caijizhongUI.h"

// The progress bar that is shown while the player gathers a plant or ore, or digs up a corpse.
class ProduceingView : public caijizhongUI {
public:
    enum Kind { Node, BeastSoul };  // plants and ore; corpses

    ProduceingView() { mouseEnabled = mouseChildren = false; }  // taps go to the ground behind the bar
    void show(Kind kind = Node);
    void upDate(double share) { progressBar.value(share); }  // from 0 to 1
    void close();                                            // also ends the gathering of plants and ore
    void clearWashi();                                       // closes the bar only if it belongs to a corpse
    bool isShown() const { return parent(); }

private:
    Kind type_ = Node;
};
