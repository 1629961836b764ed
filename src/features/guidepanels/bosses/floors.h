#pragma once
#include "world/map/AutoRouteVO.h"

#include <optional>

// The way on from a floor: to the next one, or to somebody who leads on from the last.
std::optional<AutoRouteVO> nextFloor();
