#pragma once
#include "engine/core/Node3D.h"

// The point from which the scene is seen. In each frame its matrices are updated before those of all other nodes.
class Camera3D : public Node3D {
public:
    virtual void resize(int width, int height) = 0;
    double width() const override { return width_; }
    double height() const override { return height_; }

    Matrix3D perspectiveProjection;
    Matrix3D invert;                       // converts places in the world into places seen from the camera
    Matrix3D perspectiveProjectionMatirx;  // converts places in the world into places on the screen, depth from 0 to 1
    bool projectionChanged = true;

protected:
    int width_ = 0, height_ = 0;
};

// The camera that the game is played with, without perspective. At the left edge of the screen x is 0 and grows to the
// right. At the upper edge y is 0, and it is negative below.
class EngineCamera3D : public Camera3D {
public:
    void resize(int width, int height) override;
};
