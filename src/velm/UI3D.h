#pragma once
#include "velm/UIBase3D.h"

class Layer;
class Window;
struct Input;

// Where the interface lives: one tree on the topmost layer, scaled so that screens are laid out in units of the canvas.
struct UI3D {
    // Once the engine draws, and again after each return to the login. The window has keyboard and clipboard.
    static void initRoot(Layer& layer, Window& window);
    // What happened in the window. True when the interface took it, and the world must not.
    static bool handle(const Input& input);
    // Takes everything off.
    static void dispose();
    // After StageObj has measured the display anew.
    static void resize();

    static UIBase3D& wrapperMainui();  // the screens of the world, below all windows
    static UIBase3D& main();           // windows, tips and what is dragged
};
