#pragma once
#include "net/BaseControl.h"

// What nearly everything is judged by: the server's calendar, and the player's tasks. Both are asked for as soon as he
// enters the game, and the session's start waits for them.
class FirstAnswers : public BaseControl {
public:
    FirstAnswers();
    void start() override;

    bool areThere = false;
};
