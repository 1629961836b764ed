#pragma once
#include "engine/core/GameObject3D.h"

// A light in the dark world. It shines on an ellipse around its place.
class Light2D : public Node3D {
public:
    double pow = 4;         // the higher, the faster the light fades with the distance
    double distance = 400;  // how far it reaches to the left and right; upwards and downwards it is half as far
};

// Darkens the whole world except around the lights. Without any light nothing is darkened.
class Lights2D : public GameObject3D {
public:
    Lights2D();

    // Adds the light to the parent of this node. Does nothing if the light already has a parent.
    void addLight(std::shared_ptr<Light2D> light);
    void removeLight(Light2D& light);
    const std::vector<std::shared_ptr<Light2D>>& lights() const { return lights_; }

    double darkness = 0.8;  // how dark it is where no light reaches, from 0 to 1

private:
    std::vector<std::shared_ptr<Light2D>> lights_;
};
