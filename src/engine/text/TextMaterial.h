#pragma once
#include "engine/core/MaterialBase.h"

class TextField;

// Draws texts. All texts share this material.
class TextMaterial : public MaterialBase {
public:
    static TextMaterial& getInstance();

    void draw(Nodes nodes) override;

private:
    TextMaterial();
    void prepareFrame();
    void paint(const TextField& field) const;

    int frame_ = -1;  // the last frame for which prepareFrame() was called
};
