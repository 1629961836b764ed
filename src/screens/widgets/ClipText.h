#pragma once
#include "velm/FontClip.h"

// A number that is drawn with pictures of digits, such as the combat power. A picture with eleven frames also has "%".
class ClipText : public FontClip {
public:
    explicit ClipText(std::string_view skin = "png.comp.num.clip_zhanli", int columns = 1, int rows = 10) {
        gap(-3);
        setSkin(skin, "0123456789%", columns, rows);
    }
};
