#pragma once
#include "art/Picture.h"

#include <functional>
#include <map>
#include <string>

// Icons of items that the free art lacks, in 64 x 64 pixels. The key is the name of the icon in the table of items.
const std::map<std::string, std::function<Picture()>>& things();
