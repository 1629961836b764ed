#pragma once
#include "net/BaseControl.h"

// What the whole session has to do with the server, and no single feature.
class MainControl : public BaseControl {
public:
    // Asks for what is needed from the start.
    void initData();
};
