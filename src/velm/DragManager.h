#pragma once
#include "engine/core/Node3D.h"

#include <any>

class UIBase3D;

// What "dragDrop" and "dragComplete" bring.
struct DragEvent {
    UIBase3D* dragInitiator;
    std::any data;
    UIBase3D* dropTarget;  // where it was dropped; none when nobody there wants it
};

// Lets a picture follow the finger until it is lifted. Whoever listens to "dragDrop" there gets the data, and the
// initiator hears "dragComplete".
struct DragManager {
    // Without a picture the initiator itself moves, and stays where it was dropped.
    static void doDrag(int finger, UIBase3D& initiator, std::shared_ptr<Node3D> image = nullptr, std::any data = {});
};
