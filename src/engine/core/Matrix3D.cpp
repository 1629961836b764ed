#include "engine/core/Matrix3D.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double degree = std::numbers::pi / 180;

}  // namespace

// Computes the inverse with cross products of the columns. That takes fewer multiplications than the usual way, which
// computes a determinant for each element.
Matrix3D Matrix3D::inverse() const {
    const auto& [a, b, c, d] = columns;
    Vector3D s = cross(a, b), t = cross(c, d), u = a * b[3] - b * a[3], v = c * d[3] - d * c[3];
    float determinant = dot(s, v) + dot(t, u);
    if (determinant == 0) return {{Vector3D{}, Vector3D{}, Vector3D{}, Vector3D{}}};
    s /= determinant;
    t /= determinant;
    u /= determinant;
    v /= determinant;
    Vector3D rows[4] = {cross(b, v) + t * b[3], cross(v, a) - t * a[3], cross(d, u) + s * d[3], cross(u, c) - s * c[3]};
    rows[0][3] = -dot(b, t);
    rows[1][3] = dot(a, t);
    rows[2][3] = -dot(d, s);
    rows[3][3] = dot(c, s);
    Matrix3D result;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row) result.columns[column][row] = rows[row][column];
    return result;
}

// The rotation is the product of the rotations about the three axes, written out.
Matrix3D Components::recompose() const {
    auto sine = [this](int axis) { return std::sin(rotation[axis] * degree); };
    auto cosine = [this](int axis) { return std::cos(rotation[axis] * degree); };
    double sx = sine(0), cx = cosine(0), sy = sine(1), cy = cosine(1), sz = sine(2), cz = cosine(2);
    auto column = [](double x, double y, double z, double factor, float w = 0) {
        return Vector3D{float(x * factor), float(y * factor), float(z * factor), w};
    };
    return {{column(cy * cz, cy * sz, -sy, scale[0]),
             column(sx * sy * cz - cx * sz, sx * sy * sz + cx * cz, sx * cy, scale[1]),
             column(cx * sy * cz + sx * sz, cx * sy * sz - sx * cz, cx * cy, scale[2]),
             column(position[0], position[1], position[2], 1, 1)}};
}

// The scale is the length of each axis. The axes without it are the rotation.
Components decompose(const Matrix3D& matrix) {
    Components parts;
    Vector3D axes[3];
    for (int i = 0; i < 3; ++i) {
        parts.position[i] = matrix.columns[3][i];
        parts.scale[i] = length(matrix.columns[i]);
    }
    bool isMirrored = dot(cross(matrix.columns[0], matrix.columns[1]), matrix.columns[2]) < 0;
    if (isMirrored) parts.scale[2] = -parts.scale[2];
    for (int i = 0; i < 3; ++i)
        axes[i] = parts.scale[i] == 0 ? Vector3D{} : matrix.columns[i] / static_cast<float>(parts.scale[i]);
    double sine = std::clamp(-axes[0][2], -1.0f, 1.0f);
    parts.rotation[1] = std::asin(sine) / degree;
    bool isGimbalLocked = !(std::abs(sine) < 1);  // rotations about x and z have the same effect, so z stays 0
    if (!isGimbalLocked) {
        parts.rotation[0] = std::atan2(axes[1][2], axes[2][2]) / degree;
        parts.rotation[2] = std::atan2(axes[0][1], axes[0][0]) / degree;
    } else {
        parts.rotation[0] = std::atan2(axes[1][0], axes[1][1]) / degree;
    }
    return parts;
}
