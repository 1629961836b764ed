#pragma once
#include "engine/core/Camera3D.h"

struct Input;

// A camera with perspective, with which developers look at the scene from any side. The game is played with an
// EngineCamera3D.
class PerspectiveCamera3D : public Camera3D {
public:
    // The angle is in radians. Points at the distance `zNear` get the depth 0, those at `zFar` the depth 1.
    void perspectiveFieldOfViewLH(double fieldOfViewY, double aspectRatio, double zNear, double zFar);
    // The next two are without perspective. `scale` and `offset` change the picture on the screen, which goes from -1
    // to 1.
    void orthoLH(double width, double height, double zNear, double zFar, const Vector3D& scale = Vector3D{1, 1, 1},
                 const Vector3D& offset = Vector3D{});
    void orthoOffCenterLH(double left, double right, double bottom, double top, double zNear, double zFar);
    void resize(int width, int height) override;
    // Moves the camera to `eye` and turns it towards `target`. Its z axis points away from the target.
    void lookat(const Vector3D& eye, const Vector3D& target, const Vector3D& up);

private:
    void project(const Matrix3D& projection) {
        perspectiveProjection = projection;
        projectionChanged = true;
    }
};

// A ray from the camera through a point of the screen. It tells what lies under the mouse. All places are in
// coordinates of the world. `point` is where the ray enters the space that the camera shows.
struct PickRay {
    Vector3D origin, direction, point;
};
// `x` and `y` are pixels of the window.
PickRay computePickRayDirectionMouse(const Camera3D& camera, double x, double y);
// `x` and `y` go from -1 to 1, y upwards.
PickRay computePickRayDirection(const Camera3D& camera, double x, double y);

// Moves a node, usually the camera, with the keys W, S, A, D, Q and E, and turns it when the mouse is dragged.
class FirstPersonCtrl : public Owner {
public:
    explicit FirstPersonCtrl(Node3D& node);

    void handle(const Input& input);
    void stop();  // the node stays where it is, and keys no longer move it

    double speed = 3;  // units that the node moves in each frame
    double pitch = 0, yaw = 0;

private:
    void fly();

    std::weak_ptr<Node3D> node_;
    std::array<bool, 256> keys_{};  // which keys are pressed
    struct Drag {
        double x, y, pitch, yaw;
    };
    std::optional<Drag> drag_;
};
