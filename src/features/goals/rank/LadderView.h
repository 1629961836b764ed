#pragma once
#include "huoyuedu_fenghaoUI.h"
#include "screens/widgets/ProTextShow.h"
#include "velm/UILoader.h"

// What one climbs step by step with points, as official ranks and prestige are: where one stands, what that gives and
// what the next step does.
struct Ladder {
    const char *title, *hint;  // and how one gets points
    int32_t goal;              // of the table "goal", with which it begins
    int32_t (*level)();
    int64_t (*points)();
    int64_t (*needed)();  // for the next step; 0 at the top
    int64_t (*from)();    // how many the present one took, if they count from there
    const Value& (*row)(int32_t level);

    bool hasBegun() const;
    bool canRise() const { return hasBegun() && needed() > 0 && points() >= needed(); }
};

class LadderView : public huoyuedu_fenghaoUI {
public:
    explicit LadderView(const Ladder& ladder);
    void opened() override { redraw(); }

protected:
    virtual void redraw();
    virtual std::string nameOf(int32_t level) const = 0;
    virtual std::string iconOf(int32_t level) const = 0;  // none for no step
    virtual void rise() = 0;
    void celebrate(const std::string& effect);  // at the emblem

    const Ladder& ladder;

private:
    UILoader& seal_ = add<UILoader>();
    ProTextShow attributes_;
};
