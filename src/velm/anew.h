#pragma once
#include <utility>

// An open window is shown anew, because something has changed on which it depends. What the player has done in it
// stays: tabs, rows, choices and places keep what he has chosen. A page on which he arranges something asks for it
// itself, and leaves that as it is.
inline bool isShownAnew = false;

// While it lives, something is shown anew.
struct ShownAnew {
    explicit ShownAnew(bool isAnew = true) { isShownAnew |= isAnew; }
    ~ShownAnew() { isShownAnew = before; }
    const bool before = isShownAnew;
};

// A window is opened, or another of its tabs was chosen: lists that are filled meanwhile begin at their top, or where
// something is selected.
inline bool beginsAtTop = false;

struct FromTop {
    ~FromTop() { beginsAtTop = before; }
    const bool before = std::exchange(beginsAtTop, !isShownAnew);
};
