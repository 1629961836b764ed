#pragma once
#include "renwuyindao_tongtiantaUI.h"
#include "screens/widgets/BaseBoxpanel.h"

// The panel beside a floor of a tower: its reward, the number of monsters, and the time that is left.
class FloorPanel : public renwuyindao_tongtiantaUI {
protected:
    explicit FloorPanel(int32_t tower, std::string_view document = "renwuyindao_tongtianta");

    struct Floor {
        std::string name;
        const Value &row, &brings;    // the row of the floor, and the one with the reward
        int32_t left = 0, total = 0;  // monsters
        int32_t began = 0;            // when the fight began, in seconds since 1970
    };
    void showFloor(const Floor& floor);
    void count(int32_t left);
    // Whether the panel belongs to the present scene. While another scene is loaded the panel still gets events.
    bool isThere() const;

    virtual void leave() = 0;
    static int32_t sumOf(const Value& counts);

private:
    const int32_t tower_;  // the scene of the tower
    int32_t total_ = 0;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 3, 1, SlotLook{.offx = 8});
};

// Shows the number of a floor for some seconds, in large digits above the scene.
void showFloorNumber(int32_t floor);
