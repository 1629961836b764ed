#pragma once
#include "velm/UIBase3D.h"

class UILabel;

// A paragraph of text with a bullet. The player can tap the links in it. For a long description several paragraphs are
// placed below each other.
class DescLable : public UIBase3D {
public:
    explicit DescLable(double width = 375);
    void setText(std::string_view text);
    double getLastY() const;  // where the next paragraph begins

private:
    UILabel& label_;
};
