#pragma once
#include "figures/Figure.h"

// A set of clothes for a character.
struct Outfit {
    const char* name;
    std::vector<const char*> worn;  // for feet, legs, hands and chest, from the lowest layer to the uppermost
    const char* hood = nullptr;     // null: the hair is shown
};
extern const std::vector<Outfit> outfits;

// An outfit in another colour. Some also have a helmet and a weapon of their own, which replace what the character
// wears.
struct Fashion {
    const char *name, *outfit, *hat, *blade;  // `hat` and `blade` may be null
    Colour tint;
};
extern const std::vector<Fashion> fashions;

// A man or a woman who wears the outfit.
Figure::Look dressed(const Outfit& outfit, bool isWoman);
