#pragma once
#include "launcher/FileSequence.h"

// Loads what the game needs beyond the login: its data, and its effects.
struct MutiLoader : FileSequence {
    MutiLoader();
};
