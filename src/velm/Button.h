/*
 * Lets a UIButton get its picture and label on construction; empty ones are skipped.
 */
#pragma once
#include "velm/UIButton.h"

class Button : public UIButton {
public:
    explicit Button(std::string_view skin = {}, std::string_view label = {}) {
        if (!skin.empty()) this->skin(skin);
        if (!label.empty()) this->label(label);
    }
};
