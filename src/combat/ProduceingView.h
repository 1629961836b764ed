#pragma once
#include "caijizhongUI.h"

// How far the player is with what he gathers.
class ProduceingView : public caijizhongUI {
public:
    enum Kind { Node, BeastSoul };

    ProduceingView() { mouseEnabled = mouseChildren = false; }  // he can walk away under it
    void show(Kind kind = Node);
    void upDate(double share) { bar_jindu.value(share); }
    void close();
    void clearWashi();  // closes while it shows a dig
    bool isShown() const { return parent(); }

private:
    Kind type_ = Node;
};
