#pragma once
#include "velm/View.h"

#include <any>

// A window. Closing only takes it off the screen: the object lives on, and can be shown again.
class Dialog : public View {
public:
    Dialog() { hearsOnlyShown(); }
    explicit Dialog(std::string_view layout, std::initializer_list<Class> own = {});

    // The caller can set the following members before it calls show().
    bool closeOther = true;  // all other windows are closed first
    int index = 0;           // the tab to begin with, in windows that have tabs
    std::any tag;            // further data for the window, such as the item that it shows

    virtual void show();
    // Called each time after the window was shown. Windows request their data here and choose their tab.
    virtual void opened() {}
    // Shows the window above all others, which can't be touched until it is closed. `alpha` says how much they are
    // darkened, from 0 to 1.
    virtual void popup(double alpha = 0.4);
    // `type` says why the window closes: "close", "ok" or "cancel" for a button, "beside" for a tap beside the window,
    // "other" when another window replaces it, and "unseen" when the game had opened it by itself and the player hasn't
    // looked at it. It is empty when code closes the window without a reason.
    virtual void close(const std::string& type = {});
    bool isPopup() const { return parent() != nullptr; }  // whether it is shown, also by show()

    // A listener for clicks in the window. A button named "ok", "yes", "sure", "no", "cancel" or "close" closes the
    // window, with the button's name as the type.
    void onClick(const UIMouseEvent& event);
    // Sets the callback that is called with the type when the window has closed.
    void closeHandler(Callback handler) { closed_ = std::move(handler); }
    bool popupCenter() const { return popupCenter_; }  // whether the window is placed in the middle of the canvas
    void popupCenter(bool on) { popupCenter_ = on; }
    bool closing = false;    // the closing animation runs, so the window is still visible
    bool isOffered = false;  // the game has opened the window by itself, see Offering

private:
    Callback closed_;
    bool popupCenter_ = true;
};
