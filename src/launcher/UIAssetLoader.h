#pragma once
#include "launcher/FileSequence.h"

// Loads the files that every screen needs: the pictures of the interface, the layouts of the windows, and the list of
// the pictures that aren't packed together but have their own files.
struct UIAssetLoader : FileSequence {
    UIAssetLoader();
};
