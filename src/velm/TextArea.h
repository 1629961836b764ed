#pragma once
#include "velm/TextInput.h"

// Several lines to type into.
class TextArea : public TextInput {
public:
    explicit TextArea(std::string_view text = {}) {
        editor_.multiline = true;
        wordWrap(true);
        if (!text.empty()) this->text(text);
    }
};
