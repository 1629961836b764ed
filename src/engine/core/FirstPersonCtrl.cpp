/*
 * Provides a camera with perspective, turns places on the screen into rays, and flies a node by
 * keys and mouse. handle() only records which keys are down and how far the mouse was dragged.
 * fly() runs in the frame loop and applies this to the node, so the flight goes on while a key is
 * held, without new events. The ray functions read the camera's projection, so resize() or another
 * projection method must have run before.
 */
#include "engine/core/FirstPersonCtrl.h"

#include "engine/core/Instance3D.h"
#include "engine/core/Matrix3DUtils.h"
#include "platform/Window.h"

#include <numbers>

namespace {

// Makes a matrix that scales the three axes and then adds `offset`. With a `perspective` of 1, instead of 0, things
// look smaller the farther away they are.
Matrix3D projection(double scaleX, double scaleY, double scaleZ, const Vector3D& offset, float perspective = 0) {
    return Matrix3D{{{float(scaleX), 0, 0, 0}, {0, float(scaleY), 0, 0}, {0, 0, float(scaleZ), perspective}, offset}};
}

}  // namespace

// The angle is in radians. The fourth number of a result is its z, by which the GPU divides: depth
// is 0 at zNear, and at zFar it is zFar / zFar = 1.
void PerspectiveCamera3D::perspectiveFieldOfViewLH(double fieldOfViewY, double aspectRatio, double zNear, double zFar) {
    double scale = 1 / std::tan(fieldOfViewY / 2);
    Vector3D offset{0, 0, float(zNear * zFar / (zNear - zFar)), 0};
    project(projection(scale / aspectRatio, scale, zFar / (zFar - zNear), offset, 1));
}

void PerspectiveCamera3D::orthoLH(double width, double height, double zNear, double zFar, const Vector3D& scale,
                                  const Vector3D& offset) {
    Matrix3D usual =
        projection(2 / width, 2 / height, 1 / (zFar - zNear), Vector3D{0, 0, float(zNear / (zNear - zFar)), 1});
    // Scale and offset act after the usual projection, so they are measured in screen units from
    // -1 to 1. The fourth number of the offset must be 0, because the 1 is added here.
    project(projection(scale[0], scale[1], scale[2], offset + Vector3D{0, 0, 0, 1}) * usual);
}

void PerspectiveCamera3D::orthoOffCenterLH(double left, double right, double bottom, double top, double zNear,
                                           double zFar) {
    // With left 0 and right 800, x is scaled by 2 / 800 and moved by -1, so 0 lands on -1 and 800
    // on 1.
    Vector3D offset{float((right + left) / (left - right)), float((top + bottom) / (bottom - top)),
                    float(zNear / (zNear - zFar)), 1};
    project(projection(2 / (right - left), 2 / (top - bottom), 1 / (zNear - zFar), offset));
}

void PerspectiveCamera3D::resize(int width, int height) {
    width_ = width;
    height_ = height;
    // The vertical angle is fixed at 45 degrees, so a wider window shows more at the sides.
    perspectiveFieldOfViewLH(std::numbers::pi / 4, double(width) / std::max(height, 1), 0.1, 400000);
}

void PerspectiveCamera3D::lookat(const Vector3D& eye, const Vector3D& target, const Vector3D& up) {
    // `up` must not be parallel to the line of sight, or the cross product is zero and gives no
    // direction.
    Vector3D forward = normalized(target - eye), right = normalized(cross(forward, normalized(up)));
    matrix(Matrix3D{{right, normalized(cross(right, forward)), -forward, {eye[0], eye[1], eye[2], 1}}});
}

PickRay computePickRayDirectionMouse(const Camera3D& camera, double x, double y) {
    const Instance3D& engine = *Instance3D::current;
    // In a window 800 wide, x = 200 becomes 200 / 800 * 2 - 1 = -0.5. For y the sign is turned, as
    // pixels count downwards.
    return computePickRayDirection(camera, x / engine.width * 2 - 1, 1 - y / engine.height * 2);
}

PickRay computePickRayDirection(const Camera3D& camera, double x, double y) {
    Matrix3D worldFromCamera = camera.matrix();
    Matrix3D cameraFromScreen = camera.perspectiveProjection.inverse();
    Vector3D point = worldFromCamera * cameraFromScreen * Vector3D{float(x), float(y), 0, 1};
    // Undoing a perspective leaves a fourth number other than 1. With zNear 0.1 it is 10, and z is
    // 1 before the division and 0.1 after it, which is the near plane.
    point /= point[3];
    float perspective = camera.perspectiveProjection[11];  // see projection()
    if (perspective == 0) {  // all rays are parallel to the direction in which the camera looks
        Vector3D forward = worldFromCamera.columns[2];
        return {.origin = point, .direction = normalized(forward), .point = point};
    }
    Vector3D eye = worldFromCamera.columns[3];
    return {.origin = eye, .direction = normalized(point - eye), .point = point};
}

FirstPersonCtrl::FirstPersonCtrl(Node3D& node) : node_(node.self()) { doFrameLoop(1, &FirstPersonCtrl::fly); }

void FirstPersonCtrl::handle(const Input& input) {
    constexpr double pixelsPerDegree = 5;
    if (input.kind == Input::KeyDown || input.kind == Input::KeyUp) {
        auto key = static_cast<size_t>(input.key);
        // Keys outside the table are ignored.
        if (key < keys_.size()) keys_[key] = input.kind == Input::KeyDown;
    }
    // Later moves are measured from this start, angles included: with yaw 10 and x 100 at the
    // press, a move to x 150 gives 10 + 50 / 5 = 20 degrees.
    if (input.kind == Input::Press) drag_ = {input.x, input.y, pitch, yaw};
    if (input.kind == Input::Release) drag_.reset();
    if (input.kind != Input::Move || !drag_) return;
    yaw = drag_->yaw + (input.x - drag_->x) / pixelsPerDegree;
    pitch = drag_->pitch + (input.y - drag_->y) / pixelsPerDegree;
}

// Turns the node, and moves it along the axis of the pressed key. If several keys are pressed, the first in the list
// counts.
void FirstPersonCtrl::fly() {
    struct Direction {
        char key;
        int axis, sign;
    };
    constexpr int x = 0, y = 1, z = 2;
    constexpr Direction directions[] = {{'W', z, 1}, {'S', z, -1}, {'A', x, -1},
                                        {'D', x, 1}, {'Q', y, 1},  {'E', y, -1}};
    auto node = node_.lock();
    // The node may be gone before this control is, and then the loop ends itself.
    if (!node) return stop();
    // Beyond 90 degrees the view would tip over.
    node->setRotation(std::clamp(pitch, -90., 90.), yaw, 0);
    auto isPressed = [&](const Direction& direction) { return keys_[static_cast<size_t>(direction.key)]; };
    auto pressed = std::ranges::find_if(directions, isPressed);
    if (pressed == std::end(directions)) return;
    // The matrix columns are the node's own axes, so the step follows the way it is turned.
    Vector3D step = node->matrix().columns[pressed->axis] * float(pressed->sign * speed);
    node->addPosition(step[0], step[1], step[2]);
}

void FirstPersonCtrl::stop() { clearTimer(&FirstPersonCtrl::fly); }
