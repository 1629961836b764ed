#pragma once
#include "base/Hook.h"
#include "engine/core/Rectangle.h"
#include "velm/UILayout.h"

class Callback;

// Who comes by himself into the middle of the main screen, the most important first. The last one is there only as long
// as its own place is free. A bar fills, or counts until something begins: nothing that comes by itself lies over it.
// Messages are read above all windows, and leave the buttons below them to be seen, and what stands there already.
enum class Rank : int8_t { Lasting, List, Target, Clock, Bar, Work, Message, News, Gain, Hint };

// Texts, clocks, banners and frames in the middle of the main screen stand in one column that knows all of them. Each
// says how far from above or below it wants to stand, and gets the nearest height at which nothing more important is:
//   standInColumn(*this, Rank::Clock, Anchor::Near, 60);
void standInColumn(UIBase3D& part, Rank rank, Anchor::Edge from, double distance);
// Calls when he has had so long to read it. While there is no room for it no time passes.
void whenRead(UIBase3D& part, int milliseconds, const Callback& over);
// They all keep clear of what has its place for good, and of the player's own figure. Like a `Bar`, an open `List` is
// covered by nothing that comes by itself.
void keepClearOf(UIBase3D& part, Rank rank = Rank::Lasting);
// Whether something may come there: no bar lies below it. What stands in the column only has to find some place now.
bool isFreeInColumn(const UIBase3D& part, const Rectangle& place);
inline Hook<Rectangle()> ownFigure{"ownFigure"};
