#pragma once
#include "velm/View.h"

#include <any>

// A window. It outlives its closing and is shown again.
class Dialog : public View {
public:
    Dialog() { hearsOnlyShown(); }
    explicit Dialog(std::string_view layout, std::initializer_list<Class> own = {});

    // What the next show() does: closes all other windows first; shows the tab of this index, where there are tabs.
    bool closeOther = true;
    int index = 0;
    std::any tag;  // what the window is to show, from whoever opens it

    virtual void show();
    // What it does each time after it was shown: asks for what it needs, and chooses a tab.
    virtual void opened() {}
    // Above all windows, which are out of reach until it closes; `alpha` is how dark they become.
    virtual void popup(double alpha = 0.4);
    // `type` says what closed it: "close", "ok", "cancel", "other" when a window takes its place, "unseen" when nobody
    // has looked at what was offered, or nothing.
    virtual void close(const std::string& type = {});
    bool isPopup() const { return parent() != nullptr; }

    // For who has it hear taps: one on a button called "ok", "no" and the like closes it, and its type is that name.
    void onClick(const UIMouseEvent& event);
    // Hears the close type.
    void closeHandler(Callback handler) { closed_ = std::move(handler); }
    bool popupCenter() const { return popupCenter_; }  // shown in the middle
    void popupCenter(bool on) { popupCenter_ = on; }
    bool closing = false;    // it is still seen, on its way out
    bool isOffered = false;  // see Offering

private:
    Callback closed_;
    bool popupCenter_ = true;
};
