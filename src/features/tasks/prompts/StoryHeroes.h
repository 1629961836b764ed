#pragma once
#include "base/owner.h"
#include "base/value.h"
#include "script/session.h"

// The heroes among whom the player finds his first companion. Only his client knows of them.
class StoryHeroes : public Owner {
public:
    // They stand where the row of "fb_duibai" says, as long as the main task is about them. False when it is done.
    bool gather(const Value& talk);
    // He is to choose one now: they wait for him.
    bool isChoosing() const;
};
