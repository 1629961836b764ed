#pragma once
#include "velm/TextInput.h"

// An input field with several lines.
class TextArea : public TextInput {
public:
    explicit TextArea(std::string_view text = {}) {
        editor_.multiline = true;
        wordWrap(true);
        if (!text.empty()) this->text(text);
    }
};
