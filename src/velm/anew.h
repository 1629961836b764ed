#pragma once
#include <utility>

// True while an open window is refreshed, because something has changed on which it depends. Tabs, lists and scroll
// bars then keep what the player has chosen and where he has scrolled to. A page on which he is editing something
// checks this flag itself, and leaves his changes alone.
inline bool isShownAnew = false;

// Sets isShownAnew as long as the guard lives.
struct ShownAnew {
    explicit ShownAnew(bool isAnew = true) { isShownAnew |= isAnew; }
    ~ShownAnew() { isShownAnew = before; }
    const bool before = isShownAnew;
};

// True while a window is opened or another tab is chosen. Lists that are filled in the meantime scroll to their
// beginning, or to the selected row.
inline bool beginsAtTop = false;

// Sets beginsAtTop as long as the guard lives, unless an open window is only refreshed.
struct FromTop {
    ~FromTop() { beginsAtTop = before; }
    const bool before = std::exchange(beginsAtTop, !isShownAnew);
};
