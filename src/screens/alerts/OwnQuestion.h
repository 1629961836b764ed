#pragma once
#include "screens/alerts/alerts.h"
#include "velm/Dialog.h"

// A question that goes when what it says is no longer so. Others may ask the player something, too.
class OwnQuestion {
public:
    void ask(const Rule& rule, const Question& question = {}) {
        Dialog* before = shownMessageAlert();
        MessageAlert(rule, question), is(shownMessageAlert(), before);
    }
    void ask(FixedText text, const Order& yes) { MessageAlert(text, yes), is(shownMessageAlert()); }
    void askBeside(FixedText text, const Order& yes) { MyAlert(text, yes), is(shownMyAlert()); }
    void takeBack() const {
        for (Dialog* asked : {shownMessageAlert(), shownMyAlert()})
            if (asked && asked == asked_.lock().get()) asked->close();
    }

private:
    void is(Dialog* asked, const Dialog* before = nullptr) {
        asked_ = asked && asked != before ? asked->weak_from_this() : std::weak_ptr<Owner>();
    }

    std::weak_ptr<Owner> asked_;
};
