#pragma once
#include "velm/UIBase3D.h"

// Returns a line for each fault in the layout of the visible parts of a screen: texts that are larger than their label,
// buttons that are too small for a thumb, and texts, buttons or slots that overlap.
// Views with layouts of their own may overlap each other, because most screens show only one of them at a time. Use
// `isPlayed` for a screen in the state that the player sees: then such an overlap is a fault, too.
std::vector<std::string> blemishes(const UIBase3D& screen, bool isPlayed = false);

// Hides each view that overlaps an earlier one. The game shows only one such view at a time.
void showFirstInTurn(UIBase3D& screen);

// Gives every list three times as many rows as fit into it, and scrolls to the last one. Returns a line for each list
// whose last row isn't completely visible then.
std::vector<std::string> listsThatEndTooEarly(UIBase3D& screen);

// Fills all lists with rows, and the places for values in texts, such as "{0}", with numbers.
void fillWithSamples(UIBase3D& screen);
