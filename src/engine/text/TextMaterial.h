#pragma once
#include "engine/core/MaterialBase.h"
#include "engine/sprites/SpriteBatch.h"

class TextField;

// Draws all texts that follow each other.
class TextMaterial : public MaterialBase {
public:
    static TextMaterial& getInstance();

    void draw(Nodes nodes) override;

private:
    TextMaterial();
    void prepareFrame();
    void paint(const TextField& field);

    SpriteBatch batch_;
    int frame_ = -1;
};
