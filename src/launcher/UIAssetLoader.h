#pragma once
#include "launcher/FileSequence.h"

// Loads what no screen can be drawn without: the pictures of the interface, its layout documents, and the list of its
// pictures that are files of their own.
struct UIAssetLoader : FileSequence {
    UIAssetLoader();
};
