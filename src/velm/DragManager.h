#pragma once
#include "engine/core/Node3D.h"

#include <any>

class UIBase3D;

// The value that UIEvent::dragDrop and UIEvent::dragComplete carry.
struct DragEvent {
    UIBase3D* dragInitiator;
    std::any data;
    UIBase3D* dropTarget;  // the component that has taken the data; null when none did
};

// Drag and drop: a picture follows the finger until it is lifted. The component below that listens to UIEvent::dragDrop
// then gets the data, and the component from which it was dragged gets UIEvent::dragComplete.
struct DragManager {
    // Starts to drag. Without a picture the initiator itself follows the finger, and stays where it is dropped.
    static void doDrag(int finger, UIBase3D& initiator, std::shared_ptr<Node3D> image = nullptr, std::any data = {});
};
