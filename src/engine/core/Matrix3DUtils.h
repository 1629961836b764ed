#pragma once
#include "engine/core/Matrix3D.h"

#include <array>
#include <optional>
#include <string_view>

Vector3D normalized(const Vector3D& v);  // a vector of length 0 stays as it is

// Functions that read and change a matrix, for cases in which the position, rotation and scale of a node aren't enough.
// The game itself doesn't call them. Angles are in degrees. `smooth` says how far the matrix moves towards the new
// value: 0 leaves it unchanged, 1 reaches the value.
struct Matrix3DUtils {
    static Vector3D getRight(const Matrix3D& m) { return m.columns[0]; }
    static Vector3D getUp(const Matrix3D& m) { return m.columns[1]; }
    static Vector3D getDir(const Matrix3D& m) { return m.columns[2]; }
    static Vector3D getLeft(const Matrix3D& m) { return -m.columns[0]; }
    static Vector3D getDown(const Matrix3D& m) { return -m.columns[1]; }
    static Vector3D getBackward(const Matrix3D& m) { return -m.columns[2]; }
    static Vector3D getPosition(const Matrix3D& m) { return m.columns[3]; }
    static Vector3D getScale(const Matrix3D& m);
    static Vector3D getRotation(const Matrix3D& m);

    static void setPosition(Matrix3D& m, float x, float y, float z, float smooth = 1);
    static void setScale(Matrix3D& m, float x, float y, float z, float smooth = 1);
    static void setRotation(Matrix3D& m, double x, double y, double z);
    static void setOrientation(Matrix3D& m, Vector3D dir, std::optional<Vector3D> up = {}, float smooth = 1);
    static void setNormalOrientation(Matrix3D& m, Vector3D normal, float smooth = 1);
    static void lookAt(Matrix3D& m, float x, float y, float z, std::optional<Vector3D> up = {}, float smooth = 1);
    static void resetPosition(Matrix3D& m) { setPosition(m, 0, 0, 0); }
    static void resetRotation(Matrix3D& m) { setRotation(m, 0, 0, 0); }
    static void resetScale(Matrix3D& m) { setScale(m, 1, 1, 1); }

    // Moves along the matrix's own axes, or along those of its parent if `local` is false.
    static void setTranslation(Matrix3D& m, float x = 0, float y = 0, float z = 0, bool local = true);
    static void translateX(Matrix3D& m, float distance, bool local = true) { setTranslation(m, distance, 0, 0, local); }
    static void translateY(Matrix3D& m, float distance, bool local = true) { setTranslation(m, 0, distance, 0, local); }
    static void translateZ(Matrix3D& m, float distance, bool local = true) { setTranslation(m, 0, 0, distance, local); }
    static void translateAxis(Matrix3D& m, float distance, const Vector3D& axis);
    static void scaleX(Matrix3D& m, float s) { m.columns[0] = normalized(m.columns[0]) * s; }
    static void scaleY(Matrix3D& m, float s) { m.columns[1] = normalized(m.columns[1]) * s; }
    static void scaleZ(Matrix3D& m, float s) { m.columns[2] = normalized(m.columns[2]) * s; }
    // Rotates about the point `pivot`, or about the matrix's own position without one.
    using Pivot = std::optional<Vector3D>;
    static void rotateX(Matrix3D& m, double angle, bool local = true, Pivot pivot = {});
    static void rotateY(Matrix3D& m, double angle, bool local = true, Pivot pivot = {});
    static void rotateZ(Matrix3D& m, double angle, bool local = true, Pivot pivot = {});
    static void rotateAxis(Matrix3D& m, double angle, const Vector3D& axis, Pivot pivot = {});

    static Vector3D transformVector(const Matrix3D& m, const Vector3D& v) { return m * Vector3D{v[0], v[1], v[2], 1}; }
    static Vector3D deltaTransformVector(const Matrix3D& m, const Vector3D& v) {
        return m * Vector3D{v[0], v[1], v[2], 0};
    }
    static Matrix3D invert(const Matrix3D& m) { return m.inverse(); }
    static bool equal(const Matrix3D& a, const Matrix3D& b);
    static void interpolateTo(Matrix3D& from, const Matrix3D& to, float fraction);
    static Matrix3D buildOrthoProjection(float left, float right, float bottom, float top, float near, float far);
    // Returns position, rotation and scale. `style` says what the rotation consists of: "eulerAngles" are three angles
    // in radians, "axisAngle" is an axis with the angle in radians as its fourth number, and "quaternion" is a
    // quaternion.
    static std::array<Vector3D, 3> decompose(const Matrix3D& m, std::string_view style = "eulerAngles");
};
