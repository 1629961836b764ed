#pragma once
#include "screens/widgets/Basebox.h"

// The same cell, larger.
class BigitemBox : public Basebox {
public:
    explicit BigitemBox(std::string_view skin = "png.comp.gezi_beibao1") : Basebox(skin, 80) {}
};
