#pragma once
#include "screens/widgets/BaseBoxpanel.h"

// A grid of slots whose items can be dragged.
class BaseItempanel : public BaseBoxpanel {
public:
    // `itemFrom` says where the slots stand.
    BaseItempanel(const std::string& itemFrom, int row, int col, SlotLook look = {.offx = 7, .offy = 7});
};
