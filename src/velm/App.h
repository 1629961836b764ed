#pragma once
#include "base/listeners.h"
#include "platform/Window.h"

#include <memory>
#include <string>

class DialogManager;
class Image;
class Node3D;
class TipManager;
class UIBase3D;
class Value;

// The layers of the interface that all code can reach: full-screen views at the bottom, windows above them, and tips on
// top.
struct App {
    // Creates the layers and loads the layout documents. It is called when UI3D has its root: at the start, and after
    // each return to the login.
    static void init(const Value& launchParameters);
    static void dispose();

    static UIBase3D& getBottom();  // holds full-screen views, such as the login, below all windows
    static inline std::shared_ptr<DialogManager> dialog;
    static inline std::shared_ptr<TipManager> tip;

    static void addChild(std::shared_ptr<Node3D> node, bool atBottom = false);
    static void centerView(UIBase3D& view);
    // Scales the background picture of a centered view so that it covers the whole display.
    static void upDateBgsize(Image& picture);

    // Listeners for keys, for changes of the game's window, and for touches that the interface hasn't used. They take
    // the Input.
    static void addStageEvent(Input::Kind kind, Callback listener);
    static void removeAllStageListener();
    static void tellStage(const Input& input);  // calls the listeners

    static void changeframeRate(int rate);
    // The address of an interface picture by its name, such as "png.denglu.clip_dengdai". A name with a slash is an
    // address already. With `filter` it is replaced by the address of the copy on the device, if there is one.
    static std::string getResPath(const std::string& name, bool filter = true);
};
