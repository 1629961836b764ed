#pragma once

// The game leads the player on by itself in three ways: the main line goes on, another task is done and handed in, or
// he has done nothing for a while.
namespace Leading {
enum Way { MainLine = 1, OtherTask = 2, IdleTimer = 4 };

// Why it doesn't do so now, as words that follow "the player", such as "has fallen". Null when nothing keeps it from
// that.
const char* whyNot(Way way);
}  // namespace Leading
