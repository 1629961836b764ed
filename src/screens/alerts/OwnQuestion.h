#pragma once
#include "screens/alerts/alerts.h"
#include "velm/Dialog.h"

// A question that goes when what it says is no longer so. Others may ask the player something, too.
class OwnQuestion {
public:
    void ask(const std::string& text, Order ok, Question question = {}) {
        MessageAlert(text, std::move(ok), std::move(question)), is(shownMessageAlert());
    }
    void askBeside(const std::string& text, Order ok) { MyAlert(text, std::move(ok)), is(shownMyAlert()); }
    void takeBack() const {
        for (Dialog* asked : {shownMessageAlert(), shownMyAlert()})
            if (asked && asked == asked_.lock().get()) asked->close();
    }

private:
    void is(Dialog* asked) { asked_ = asked ? asked->weak_from_this() : std::weak_ptr<Owner>(); }

    std::weak_ptr<Owner> asked_;
};
