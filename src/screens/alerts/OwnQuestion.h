#pragma once
#include "screens/alerts/alerts.h"
#include "velm/Dialog.h"

// A question that goes when what it says is no longer so. Others may ask the player something, too.
class OwnQuestion {
public:
    void is(Dialog* asked) { asked_ = asked ? asked->weak_from_this() : std::weak_ptr<Owner>(); }
    void takeBack() const {
        for (Dialog* asked : {shownMessageAlert(), shownMyAlert()})
            if (asked && asked == asked_.lock().get()) asked->close();
    }

private:
    std::weak_ptr<Owner> asked_;
};
