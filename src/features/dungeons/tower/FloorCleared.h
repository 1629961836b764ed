#pragma once
#include "screens/widgets/BaseBoxpanel.h"
#include "tongtianta_guoguanUI.h"

struct FloorOver {
    std::string lvl;  // the floor's name
    Value brought;    // its row
    int seconds = 10;
    Order next, exit;  // the first is missing behind the last floor
};

// A floor is cleared: what it brought, and on to the next one or out. It goes on by itself after some seconds. The
// panel "daojishi" is one for the floors that others tell of, by its tag.
class FloorCleared : public tongtianta_guoguanUI {
public:
    // Before its time is over only its buttons take it away.
    void close(const std::string& type = {}) override;

protected:
    explicit FloorCleared(std::string_view document = "tongtianta_guoguan");

    void begin(const FloorOver& over);

private:
    FloorOver over_;
    const std::string goesOn_ = wenzi.text();
    const double outX_ = but_2.x();
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item1, 3, 1, SlotLook{.big = true});
};
