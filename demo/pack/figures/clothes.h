#pragma once
#include "figures/Figure.h"

// What is worn on feet, legs, hands and chest, in the order in which it is drawn.
struct Outfit {
    const char* name;
    std::vector<const char*> worn;
    const char* hood = nullptr;  // mages are known by it from afar
};
extern const std::vector<Outfit> outfits;

Figure::Look dressed(const Outfit& outfit, bool isWoman);
