#pragma once
#include "art/Picture.h"

#include <string>

// What a model shows, as the icon of its item: in bags, and on the ground.
void writeThumbnail(const std::string& out, const std::string& name, const Picture& shown);
