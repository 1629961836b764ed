#pragma once
#include "engine/core/Node3D.h"

// Where the scene is seen from. Its matrices are brought up to date once a frame, before those of the nodes.
class Camera3D : public Node3D {
public:
    virtual void resize(int width, int height) = 0;
    double width() const override { return width_; }
    double height() const override { return height_; }

    Matrix3D perspectiveProjection;
    Matrix3D invert;                       // from the world to the camera
    Matrix3D perspectiveProjectionMatirx;  // from the world to the screen, whose depth goes from 0 to 1
    bool projectionChanged = true;

protected:
    int width_ = 0, height_ = 0;
};

// The game's camera. x grows to the right from 0, and y upwards to 0 at the upper edge.
class EngineCamera3D : public Camera3D {
public:
    void resize(int width, int height) override;
};
