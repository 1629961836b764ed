#pragma once

// The game leads the player on by itself in three cases: the main task goes on, another task can be handed in, or the
// player has done nothing for a while.
namespace Leading {
enum Way { MainLine = 1, OtherTask = 2, IdleTimer = 4 };

// Says why the game doesn't lead the player on now. The text follows the words "the player", such as "has fallen". Null
// when nothing prevents it.
const char* whyNot(Way way);
}  // namespace Leading
