#pragma once
#include "engine/core/MaterialBase.h"
#include "engine/sprites/SpriteBatch.h"

class TextField;

// Draws all texts that follow each other.
class TextMaterial : public MaterialBase {
public:
    static TextMaterial& getInstance();

    void draw(Node3D* node, BasicPass3D& pass) override;

private:
    TextMaterial();
    void prepareFrame();
    void paint(const TextField& field);

    SpriteBatch batch_{4000};
    int frame_ = -1;
};
