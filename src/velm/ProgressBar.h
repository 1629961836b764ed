/*
 * Gives a progress bar its skin already when it is constructed.
 */
#pragma once
#include "velm/UIProgressBar.h"

class ProgressBar : public UIProgressBar {
public:
    explicit ProgressBar(std::string_view skin = {}) { this->skin(skin); }
};
