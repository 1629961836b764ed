#pragma once
#include "velm/Box.h"

// What layout documents call a box that holds other screens.
class Container : public Box {};
