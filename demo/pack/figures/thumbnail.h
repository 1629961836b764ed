#pragma once
#include "art/Picture.h"

#include <string>

// Who has this model, as his portrait shows him.
Picture face(const std::string& model, int size);

// The picture of an item: in bags, and smaller on the ground.
void writeIcon(const std::string& out, const std::string& name, const Picture& icon);
// The same of what a model shows.
void writeThumbnail(const std::string& out, const std::string& name, const Picture& shown);
