#pragma once
#include "velm/UIBase3D.h"

// A part that takes the place which the layout has kept for it.
template <class T> T& inPlaceOf(UIBase3D& place, T& part) {
    part.setPosition(place.x(), place.y());
    place.removeSelf();
    return part;
}
