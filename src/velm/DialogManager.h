#pragma once
#include "velm/Box.h"

class Dialog;
class Image;

// The sheets on which windows stand, from the bottom: the windows, what other screens lay over them (getTopBox), the
// popups with the veil that keeps all below them out of reach, and short texts, which are read whatever else is shown.
class DialogManager : public Box {
public:
    DialogManager();
    ~DialogManager() override;
    // The one that was made last and still lives.
    static DialogManager& current();

    void show(Dialog& dialog, bool closeOther = false);
    void popup(Dialog& dialog, double alpha = 0.4);
    // Tells "DialogClose" with the window's name, also when it wasn't shown.
    void close(Dialog& dialog);
    void closeAll();
    // In the middle, if that is where it belongs.
    static void place(Dialog& dialog);

    Box& getTopBox() { return top_; }
    Box& getTextBox() { return texts_; }
    // Below all other windows.
    void toBottom(Node3D& node) { box_.setChildIndex(node, 0); }
    void showMask(bool on);
    // When the display has another size, all windows stand where they stood: at its edge or in its middle.
    void updateLayout() override;

private:
    void shadeLower();
    void veil();

    Box& box_ = add<Box>();
    Box& top_ = add<Box>();
    Box& popups_ = add<Box>();
    Box& raised_ = popups_.add<Box>();  // windows that popups have led to
    Box& texts_ = add<Box>();
    std::shared_ptr<Image> veil_, shade_;
    double seenWidth_, seenHeight_;  // of the canvas
};
