#pragma once
#include "velm/Box.h"

// Layout documents use this name for a box that holds whole windows or pages. It behaves like a Box.
class Container : public Box {};
