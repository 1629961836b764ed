#pragma once
#include "screens/widgets/Basebox.h"

// A larger slot for an item.
class BigitemBox : public Basebox {
public:
    explicit BigitemBox(std::string_view skin = "png.comp.gezi_beibao1") : Basebox(skin, 80) {}
};
