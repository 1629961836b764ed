/*
 * Gives a UIClip its columns and rows, then its picture, on construction.
 */
#pragma once
#include "velm/UIClip.h"

class Clip : public UIClip {
public:
    explicit Clip(std::string_view skin = {}, int columns = 1, int rows = 1) {
        clipX(columns);
        clipY(rows);
        if (!skin.empty()) this->skin(skin);
    }
};
