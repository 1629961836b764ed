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

// The root that every screen reaches without a reference: what stands under the windows, the windows, and the tips.
struct App {
    // Once the interface has its root, and again after each return to the login.
    static void init(const Value& launchParameters);
    static void dispose();

    static UIBase3D& getBottom();  // full screens, below all windows
    static inline std::shared_ptr<DialogManager> dialog;
    static inline std::shared_ptr<TipManager> tip;

    static void addChild(std::shared_ptr<Node3D> node, bool atBottom = false);
    static void centerView(UIBase3D& view);
    // The picture behind a screen in the middle: it covers the whole display, whatever its shape.
    static void upDateBgsize(Image& picture);

    // What happened to the window, on its keys and on the world. Listeners take the Input; what the interface took for
    // itself doesn't come here.
    static void addStageEvent(Input::Kind kind, Callback listener);
    static void removeAllStageListener();
    static void tellStage(const Input& input);

    static void changeframeRate(int rate);
    // The address of an interface picture by its name, such as "png.denglu.clip_dengdai"; one that is given as an
    // address stays as it is. With the filter, the copy on the device when there is one.
    static std::string getResPath(const std::string& name, bool filter = true);
};
