#pragma once
#include "art/Picture.h"

#include <functional>
#include <map>
#include <string>

// Pictures of things by the name that items give them, 64 x 64.
const std::map<std::string, std::function<Picture()>>& things();
