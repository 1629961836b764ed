#pragma once
#include "art/Picture.h"

#include <string>

// The portrait of an NPC or monster, on a square picture of this size.
Picture portraitOf(const std::string& model, int size);

// Writes the icon of an item: for the bag, and in a smaller size for an item that lies on the ground.
void writeIcon(const std::string& out, const std::string& name, const Picture& icon);
// Makes an icon of an item from a larger picture of it, and writes it.
void writeThumbnail(const std::string& out, const std::string& name, const Picture& picture);
