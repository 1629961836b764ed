#pragma once
#include "velm/UIBase3D.h"

class BasicEngine3D;
class Layer;

// For developers: hides parts of the picture, and shows what a frame costs and what is logged. Starting the game with
// debug=1 opens it.
class MobileDebugPanel : public UIBase3D {
public:
    explicit MobileDebugPanel(BasicEngine3D& engine);

private:
    static void turn(Layer& layer);

    const std::shared_ptr<UIBase3D> outline_ = make<UIBase3D>();  // around what was drawn anew
};
