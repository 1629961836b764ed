#pragma once
#include "launcher/FileSequence.h"

// Loads the data that the game needs after the login: its texts, its tables, the forbidden words of the chat and the
// graphical effects.
struct MutiLoader : FileSequence {
    MutiLoader();
};
