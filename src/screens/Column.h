#pragma once
#include "base/Hook.h"
#include "engine/core/Rectangle.h"
#include "velm/UILayout.h"

class Callback;

// How important a part of the main screen is, the most important first. Where two parts want the same place, the less
// important one moves away.
enum class Rank : int8_t {
    Lasting,  // a part with a fixed place
    List,     // a list that the player has unfolded
    Target,   // the frame with the player's target
    Clock,    // the time that is left for something
    Bar,      // the progress of an action, or the seconds until it begins
    Work,     // what the player's role is doing, such as fighting automatically
    Message,  // short texts above all windows; they avoid the buttons and texts of windows, too
    News,     // banners and announcements
    Gain,     // what the player has received
    Hint      // is hidden while its place is taken
};

// Shows a part in the middle of the main screen, in one column with all other texts, clocks, banners and frames. The
// part wants to stand at this distance from the upper or lower edge. It gets the nearest height at which nothing more
// important stands, and moves when that changes:
//   standInColumn(*this, Rank::Clock, Anchor::Near, 60);
void standInColumn(UIBase3D& part, Rank rank, Anchor::Edge from, double distance);
// Calls `over` when a part of the column has been visible for so long that the player has read it. The time stands
// still while there is no room for the part.
void whenRead(UIBase3D& part, int milliseconds, const Callback& over);
// Makes the column avoid a part that isn't in it and stays where it is. With Rank::List, windows that open by
// themselves don't cover the part either.
void keepClearOf(UIBase3D& part, Rank rank = Rank::Lasting);
// Whether there is room for a part that the game wants to show by itself. For a part of the column any free height is
// enough. Other windows appear at `place`, where they must not cover a part with Rank::Bar or Rank::List.
bool isFreeInColumn(const UIBase3D& part, const Rectangle& place);
// The area of the player's own figure on the canvas. Parts from Rank::Clock on avoid it.
inline Hook<Rectangle()> ownFigure{"ownFigure"};
