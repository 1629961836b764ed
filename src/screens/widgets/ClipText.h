#pragma once
#include "velm/FontClip.h"

// A number from a sheet of digits: combat power, prices. With eleven frames the sheet also has "%".
class ClipText : public FontClip {
public:
    explicit ClipText(std::string_view skin = "png.comp.num.clip_zhanli", int columns = 1, int rows = 10) {
        gap(-3);
        setSkin(skin, "0123456789%", columns, rows);
    }
};
