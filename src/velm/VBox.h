#pragma once
#include "velm/LayoutBox.h"

// Arranges its children in a column from top to bottom. `align` is "left", "center", "right" or "none".
class VBox : public LayoutBox {
public:
    double measureHeight() const override;
    void changeItems() override { arrange(); }

private:
    void arrange() const;
};
