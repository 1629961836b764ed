#pragma once
#include "caijizhongUI.h"

// How far the player is with what he gathers.
class ProduceingView : public caijizhongUI {
public:
    enum Kind { Node, BeastSoul };

    void show(Kind kind = Node);
    void upDate(double share) { bar_jindu.value(share); }
    void close();
    bool isShown() const { return parent(); }

    // It has been closed, whoever did it. Who gathers enters himself.
    static inline void (*clearProduce)(Kind kind) = [](Kind) {};

private:
    Kind type_ = Node;
};
