#pragma once
#include "engine/core/Camera3D.h"

struct Input;

// How developers look at the scene from anywhere. The game itself has an EngineCamera3D.
class PerspectiveCamera3D : public Camera3D {
public:
    // Angles in radians. What is near has a depth of 0, and what is far one of 1.
    void perspectiveFieldOfViewLH(double fieldOfViewY, double aspectRatio, double zNear, double zFar);
    void orthoLH(double width, double height, double zNear, double zFar, const Vector3D& scale = Vector3D{1, 1, 1},
                 const Vector3D& offset = Vector3D{});
    void orthoOffCenterLH(double left, double right, double bottom, double top, double zNear, double zFar);
    void resize(int width, int height) override;
    // Stands at `eye`; its z axis points away from the target.
    void lookat(const Vector3D& eye, const Vector3D& target, const Vector3D& up);

private:
    void project(const Matrix3D& projection) {
        perspectiveProjection = projection;
        projectionChanged = true;
    }
};

// From the camera through a place of the picture: in pixels of the window, or from -1 to 1, y upwards.
struct PickRay {
    Vector3D origin, direction, point;
};
PickRay computePickRayDirectionMouse(const Camera3D& camera, double x, double y);
PickRay computePickRayDirection(const Camera3D& camera, double x, double y);

// Flies a node by W, S, A, D, Q and E, and turns it by dragging: five pixels are a degree.
class FirstPersonCtrl : public Owner {
public:
    explicit FirstPersonCtrl(Node3D& node);

    void handle(const Input& input);
    void stop();  // it stays where it is

    double speed = 3;  // units a frame
    double pitch = 0, yaw = 0;

private:
    void fly();

    std::weak_ptr<Node3D> node_;
    std::array<bool, 256> keys_{};
    struct Drag {
        double x, y, pitch, yaw;
    };
    std::optional<Drag> drag_;
};
