#pragma once
#include "engine/core/GameObject3D.h"

// Lights up the world around its place.
class Light2D : public Node3D {
public:
    double pow = 4;         // how fast it fades
    double distance = 400;  // how far it reaches to the sides; up and down it is half as far
};

// Darkens the world where there are lights, except around these.
class Lights2D : public GameObject3D {
public:
    Lights2D();

    // The light is hung up beside this. One that hangs somewhere already isn't taken.
    void addLight(std::shared_ptr<Light2D> light);
    void removeLight(Light2D& light);  // none of ours goes before its owner
    const std::vector<std::shared_ptr<Light2D>>& lights() const { return lights_; }

    double darkness = 0.8;  // of what no light reaches, from 0 to 1

private:
    std::vector<std::shared_ptr<Light2D>> lights_;
};
