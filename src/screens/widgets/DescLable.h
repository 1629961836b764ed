#pragma once
#include "velm/UIBase3D.h"

class UILabel;

// A paragraph with a bullet, whose links lead somewhere. A long description is a stack of them, each at the getLastY()
// of the one before.
class DescLable : public UIBase3D {
public:
    explicit DescLable(double width = 375);
    void setText(std::string_view text);
    double getLastY() const;

private:
    UILabel& label_;
};
