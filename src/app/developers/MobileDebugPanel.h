#pragma once
#include "velm/UIBase3D.h"

class BasicEngine3D;
class Layer;

// A panel for developers with buttons that hide parts of the picture, statistics of each frame, and the log. It is
// shown if the game is started with debug=1.
class MobileDebugPanel : public UIBase3D {
public:
    explicit MobileDebugPanel(BasicEngine3D& engine);

private:
    void drawOutline();
    // Shows or hides a layer of the picture.
    static void toggle(Layer& layer);

    const std::shared_ptr<UIBase3D> outline_ = make<UIBase3D>();
};
