#pragma once
#include "velm/Box.h"

class Dialog;
class Image;

// Shows all windows. They stand in layers, from the bottom: ordinary windows, what other code draws over them
// (getTopBox), popups, and short messages (getTextBox), which stay readable above everything else.
class DialogManager : public Box {
public:
    DialogManager();
    ~DialogManager() override;
    // The manager that was created last, of those that still exist. Throws when there is none.
    static DialogManager& current();

    void show(Dialog& dialog, bool closeOther = false);
    void popup(Dialog& dialog, double alpha = 0.4);
    // Removes the window from the screen and sends UIEvent::DialogClose with its name. The event is also sent when the
    // window wasn't shown.
    void close(Dialog& dialog);
    void closeAll();
    // Moves a window to the middle of the canvas, if its `popupCenter` is set.
    static void place(Dialog& dialog);

    Box& getTopBox() { return top_; }
    Box& getTextBox() { return texts_; }
    // Moves a window below all other windows.
    void toBottom(Node3D& node) { box_.setChildIndex(node, 0); }
    void showMask(bool on);
    // Moves the windows after a change of the display's size, so that those at an edge stay there, and those in the
    // middle too.
    void updateLayout() override;

private:
    Box& layerForNewWindow();
    void shadeLower();
    void shadePressed(const UIMouseEvent& event);
    void updateVeil();

    Box& box_ = add<Box>();
    Box& top_ = add<Box>();
    Box& popups_ = add<Box>();
    Box& raised_ = popups_.add<Box>();  // ordinary windows that were opened from a popup, and so lie above it
    Box& texts_ = add<Box>();
    std::shared_ptr<Image> veil_;    // darkens all that lies below a popup, and takes the touches there
    std::shared_ptr<Image> shade_;   // darkens what lies below the window in use; a tap on it closes that window
    double seenWidth_, seenHeight_;  // the canvas's size when the windows were placed
};
