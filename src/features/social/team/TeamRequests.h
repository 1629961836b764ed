#pragma once
#include "velm/CheckBox.h"

// Three boxes of which one is ticked: how the player answers who invites him or wants to join his team.
class TeamRequests : public Owner {
public:
    TeamRequests(CheckBox& accept, CheckBox& ask, CheckBox& refuse);
    void show();

private:
    void choose(int32_t setting);
    CheckBox* boxes_[3];  // by the setting: refuse, accept, ask
};
