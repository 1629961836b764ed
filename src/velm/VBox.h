#pragma once
#include "velm/LayoutBox.h"

// Stacks its children from top to bottom; align is "left", "center" or "right".
class VBox : public LayoutBox {
public:
    double measureHeight() const override;
    void changeItems() override { arrange(); }

private:
    void arrange() const;
};
