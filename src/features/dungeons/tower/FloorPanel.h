#pragma once
#include "renwuyindao_tongtiantaUI.h"
#include "screens/widgets/BaseBoxpanel.h"

// Leads through a floor of a tower: whom one fights, what it brings, and the time that is left.
class FloorPanel : public renwuyindao_tongtiantaUI {
protected:
    explicit FloorPanel(int32_t tower, std::string_view document = "renwuyindao_tongtianta");

    struct Floor {
        std::string name;
        const Value &row, &brings;
        int32_t left = 0, total = 0;  // monsters
        int32_t began = 0;            // second of the server
    };
    void showFloor(const Floor& floor);
    void count(int32_t left);
    // While the next scene is loaded the panel still stands there, and hears what the server answers.
    bool isThere() const;

    virtual void leave() = 0;
    static int32_t sumOf(const Value& counts);

private:
    const int32_t tower_;  // its scene
    int32_t total_ = 0;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item1, 3, 1, SlotLook{.offx = 8});
};

// The number of a floor, large over the scene as its fight begins.
void showFloorNumber(int32_t floor);
