#pragma once
#include "figures/Figure.h"

// What is worn on feet, legs, hands and chest, in the order in which it is drawn.
struct Outfit {
    const char* name;
    std::vector<const char*> worn;
    const char* hood = nullptr;  // mages are known by it from afar
};
extern const std::vector<Outfit> outfits;

// Outfits in other colours. Those that hide what is worn have a blade of their own.
struct Fashion {
    const char *name, *outfit, *hat, *blade;
    Colour tint;
};
extern const std::vector<Fashion> fashions;

Figure::Look dressed(const Outfit& outfit, bool isWoman);
