#pragma once
#include "huoyuedu_fenghaoUI.h"
#include "screens/widgets/ProTextShow.h"
#include "velm/UILoader.h"

// A row of levels that the player climbs by collecting points. There are two ladders: the official ranks and the
// prestige.
struct Ladder {
    const char *title, *hint;  // the name, and how the player gets points
    int32_t goal;              // the row of the table "goal" with which the player unlocks this ladder
    int32_t (*level)();        // the player's level, 0 if he has none
    int64_t (*points)();
    int64_t (*needed)();  // the points for the next level, 0 at the highest one
    int64_t (*from)();    // the points at which the present level began. Null if each level begins with 0 points
    const Value& (*row)(int32_t level);

    bool hasBegun() const;  // the player has unlocked it
    bool canRise() const { return hasBegun() && needed() > 0 && points() >= needed(); }
};

// The window that shows the player's official rank or his level of prestige, with the attributes that he has now and
// those of the next level.
class LadderView : public huoyuedu_fenghaoUI {
public:
    explicit LadderView(const Ladder& ladder);
    void opened() override { redraw(); }

protected:
    virtual void redraw();
    virtual std::string nameOf(int32_t level) const = 0;
    virtual std::string iconOf(int32_t level) const = 0;  // empty if the level has no icon
    virtual void rise() = 0;                              // the player has tapped the button for the next level
    void celebrate(const std::string& effect);            // plays an effect over the icon

    const Ladder& ladder;

private:
    void showIcon(int32_t level);
    void showPoints();

    UILoader& icon_ = add<UILoader>();
    ProTextShow attributes_;
};
