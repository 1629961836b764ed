#pragma once
#include "velm/UIBase3D.h"

class Layer;
class Window;
struct Input;

// The root of the interface's component tree. It is drawn on the topmost layer, and is scaled so that components are
// placed in units of the canvas (see StageObj).
struct UI3D {
    // Creates the root on `layer`, at the start and after each return to the login. Text fields get their keyboard
    // input and the clipboard from `window`.
    static void initRoot(Layer& layer, Window& window);
    // Passes an input event to the interface. Returns true when the interface has used it: then the game world must
    // ignore it.
    static bool handle(const Input& input);
    // Removes all components from the root.
    static void dispose();
    // Adapts the scale and the anchored components to the display's new size. StageObj::changeStage() is called before.
    static void resize();

    static UIBase3D& wrapperMainui();  // holds the main screen, which is drawn below all windows
    static UIBase3D& main();           // holds windows, tips and dragged pictures
};
