#pragma once
#include "engine/core/MaterialBase.h"

class TextField;

// Draws all texts that follow each other.
class TextMaterial : public MaterialBase {
public:
    static TextMaterial& getInstance();

    void draw(Nodes nodes) override;

private:
    TextMaterial();
    void prepareFrame();
    void paint(const TextField& field) const;

    int frame_ = -1;
};
