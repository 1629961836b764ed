#pragma once
#include "velm/CheckBox.h"

// Three boxes that set what happens when another player invites the player to a team, or applies to his team: the
// player accepts, refuses, or is asked. Only one of them is ticked.
class TeamRequests : public Owner {
public:
    TeamRequests(CheckBox& accept, CheckBox& ask, CheckBox& refuse);
    void show();  // ticks the box of the present setting

private:
    void choose(int32_t setting);
    CheckBox* boxes_[3];  // by the setting: refuse, accept, ask
};
