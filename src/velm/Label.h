/*
 * A UILabel that can take its text at construction; empty text is skipped.
 */
#pragma once
#include "velm/UILabel.h"

class Label : public UILabel {
public:
    explicit Label(std::string_view text = {}) {
        if (!text.empty()) this->text(text);
    }
};
