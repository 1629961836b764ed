#pragma once
#include "screens/alerts/alerts.h"
#include "velm/Dialog.h"

// A question that goes when what it says is no longer so. Others may ask the player something, too.
class OwnQuestion {
public:
    // What the order asks on its way, as what leads out of a place does.
    template <class F> void askWith(const F& order) {
        Dialog* before = shownMessageAlert();
        order();
        if (Dialog* asked = shownMessageAlert(); asked != before) is(asked);
    }
    void ask(FixedText text, const Order& yes) { MessageAlert(text, yes), is(shownMessageAlert()); }
    void askBeside(FixedText text, const Order& yes) { MyAlert(text, yes), is(shownMyAlert()); }
    void takeBack() const {
        for (Dialog* asked : {shownMessageAlert(), shownMyAlert()})
            if (asked && asked == asked_.lock().get()) asked->close();
    }

private:
    void is(Dialog* asked) {
        if (asked) asked_ = asked->weak_from_this();
    }

    std::weak_ptr<Owner> asked_;
};
