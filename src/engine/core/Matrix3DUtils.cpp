/*
 * Reads the parts of a matrix and changes them in place. New rotations come about in three ways:
 * angles pass through the global `decompose` and `recompose`, directions become three
 * perpendicular axes for `setAxes`, and turns about an axis as well as interpolation use a
 * quaternion that `matrixOf` converts back. The scale exists only as the lengths of the first
 * three columns, so code that replaces these columns reads it first and multiplies it in again.
 * The fourth number has to stay 0 in the axes and 1 in the position, or translation stops working.
 */
#include "engine/core/Matrix3DUtils.h"

#include <numbers>

namespace {

constexpr double toRadians = std::numbers::pi / 180;
constexpr Vector3D axes[] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};

// `share` isn't limited to 0 to 1, so a value outside that range goes past one of the ends.
Vector3D interpolate(const Vector3D& from, const Vector3D& to, float share) { return from + (to - from) * share; }

// The rotation alone, without scale and translation.
Matrix3D rotationOf(const Matrix3D& m) {
    return Matrix3D{{normalized(m.columns[0]), normalized(m.columns[1]), normalized(m.columns[2]), {0, 0, 0, 1}}};
}

// Replaces the rotation by these three axes of length 1. The scale stays.
void setAxes(Matrix3D& m, const Vector3D& right, const Vector3D& up, const Vector3D& dir) {
    // Must be read before the columns are overwritten, as their lengths are the scale.
    Vector3D scale = Matrix3DUtils::getScale(m);
    m.columns[0] = right * scale[0];
    m.columns[1] = up * scale[1];
    m.columns[2] = dir * scale[2];
}

// Each of the four numbers of a quaternion can be computed from the diagonal of the matrix. The others are then divided
// by it, so the function begins with a number that isn't near 0: the fourth if the trace is positive, else the largest.
Vector3D quaternionOf(const Matrix3D& m) {
    Matrix3D rotation = rotationOf(m);
    float trace = rotation[0] + rotation[5] + rotation[10];
    if (trace > 0) {
        // The trace is 4 * w * w - 1, which makes this root 4 * w. A turn of 90 degrees about z
        // has the trace 1, so this is 2.83, and both z and w become 0.71.
        float fourTimesLast = std::sqrt(trace + 1) * 2;
        return Vector3D{(rotation[6] - rotation[9]) / fourTimesLast, (rotation[8] - rotation[2]) / fourTimesLast,
                        (rotation[1] - rotation[4]) / fourTimesLast, fourTimesLast / 4};
    }
    auto at = [&](int column, int row) { return rotation.columns[column][row]; };
    int largest = at(1, 1) > at(0, 0) ? 1 : 0;
    if (at(2, 2) > at(largest, largest)) largest = 2;
    // The three indices stay in cyclic order, which gives the difference for the fourth number its
    // correct sign. For 180 degrees about y the diagonal is -1, 1, -1: i is 1, the root below
    // gives 4, and y becomes 1.
    int i = largest, j = (largest + 1) % 3, k = (largest + 2) % 3;
    float fourTimesLargest = std::sqrt(at(i, i) - at(j, j) - at(k, k) + 1) * 2;
    Vector3D quaternion;
    quaternion[i] = fourTimesLargest / 4;
    quaternion[j] = (at(i, j) + at(j, i)) / fourTimesLargest;
    quaternion[k] = (at(i, k) + at(k, i)) / fourTimesLargest;
    quaternion[3] = (at(j, k) - at(k, j)) / fourTimesLargest;
    return quaternion;
}

// The axis of the rotation, and as the fourth number its angle in radians.
Vector3D axisAndAngleOf(const Matrix3D& m) {
    Matrix3D rotation = rotationOf(m);
    Vector3D axis =
        normalized(Vector3D{rotation[6] - rotation[9], rotation[8] - rotation[2], rotation[1] - rotation[4]});
    // The trace of a rotation is 1 + 2 * cosine. Rounding can push the result slightly past 1 or
    // -1, where `acos` would return NaN, hence the clamp.
    float cosine = (rotation[0] + rotation[5] + rotation[10] - 1) / 2;
    axis[3] = std::acos(std::clamp(cosine, -1.f, 1.f));
    return axis;
}

// The quaternion must have length 1, otherwise the columns aren't perpendicular axes of length 1.
Matrix3D matrixOf(const Vector3D& quaternion) {
    float x = quaternion[0], y = quaternion[1], z = quaternion[2], w = quaternion[3];
    return Matrix3D{{{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y), 0},
                     {2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x), 0},
                     {2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y), 0},
                     {0, 0, 0, 1}}};
}

// Interpolates between two quaternions, along the shorter of the two possible rotations.
Vector3D interpolateRotation(const Vector3D& from, Vector3D to, float share) {
    // `dot` covers just three numbers, so the fourth product is added here. A quaternion and its
    // negative are the same rotation; a negative cosine means that the negative one is nearer.
    float cosine = dot(from, to) + from[3] * to[3];
    if (cosine < 0) {
        to = -to;
        cosine = -cosine;
    }
    float angle = std::acos(std::min(cosine, 1.f)), sine = std::sin(angle);
    bool isAlmostEqual = sine < 1e-5f;
    if (isAlmostEqual) return to;  // the formula below would divide by almost 0
    return (from * std::sin((1 - share) * angle) + to * std::sin(share * angle)) / sine;
}

}  // namespace

Vector3D normalized(const Vector3D& v) {
    float size = length(v);
    return size == 0 ? Vector3D{} : v / size;
}

Vector3D Matrix3DUtils::getScale(const Matrix3D& m) {
    // Lengths have no sign, so a mirrored matrix gives positive numbers here, while the global
    // `decompose` makes z negative.
    return Vector3D{length(m.columns[0]), length(m.columns[1]), length(m.columns[2])};
}

Vector3D Matrix3DUtils::getRotation(const Matrix3D& m) {
    // Without the `::` the name would mean the member function `decompose`.
    Components parts = ::decompose(m);
    return Vector3D{float(parts.rotation[0]), float(parts.rotation[1]), float(parts.rotation[2])};
}

void Matrix3DUtils::setPosition(Matrix3D& m, float x, float y, float z, float smooth) {
    m.columns[3] = interpolate(m.columns[3], Vector3D{x, y, z, 1}, smooth);
}

void Matrix3DUtils::setScale(Matrix3D& m, float x, float y, float z, float smooth) {
    Vector3D scale = interpolate(getScale(m), Vector3D{x, y, z}, smooth);
    // An axis of length 0 has no direction left and stays 0 whatever the new scale is.
    for (int i = 0; i < 3; ++i) m.columns[i] = normalized(m.columns[i]) * scale[i];
}

void Matrix3DUtils::setRotation(Matrix3D& m, double x, double y, double z) {
    Components parts = ::decompose(m);
    parts.rotation[0] = x;
    parts.rotation[1] = y;
    parts.rotation[2] = z;
    m = parts.recompose();
}

void Matrix3DUtils::setOrientation(Matrix3D& m, Vector3D dir, std::optional<Vector3D> up, float smooth) {
    if (length(dir) == 0) return;
    bool isVertical = dir[0] == 0 && dir[2] == 0;
    Vector3D defaultUp = isVertical ? axes[2] : axes[1];  // must not be parallel to `dir`
    Vector3D above = normalized(interpolate(m.columns[1], up.value_or(defaultUp), smooth));
    dir = normalized(interpolate(m.columns[2], dir, smooth));
    Vector3D right = normalized(cross(above, dir));
    // `above` need not be perpendicular to `dir`, so the final up axis is computed anew. It has
    // length 1 already, because `dir` and `right` are perpendicular and have length 1.
    setAxes(m, right, cross(dir, right), dir);
}

void Matrix3DUtils::setNormalOrientation(Matrix3D& m, Vector3D normal, float smooth) {
    if (length(normal) == 0) return;
    normal = normalized(interpolate(m.columns[1], normal, smooth));
    // The cross product needs an axis that isn't parallel to the normal.
    bool isParallelToZ = std::abs(dot(normalized(m.columns[2]), normal)) > 0.9999f;
    Vector3D otherAxis = m.columns[isParallelToZ ? 0 : 2];
    Vector3D right = normalized(cross(normal, otherAxis));
    setAxes(m, right, normal, cross(right, normal));
}

void Matrix3DUtils::lookAt(Matrix3D& m, float x, float y, float z, std::optional<Vector3D> up, float smooth) {
    // Both fourth numbers are 1 and cancel out. If the target is the matrix's own position, the
    // direction is 0 and nothing changes.
    setOrientation(m, Vector3D{x, y, z, 1} - m.columns[3], up, smooth);
}

void Matrix3DUtils::setTranslation(Matrix3D& m, float x, float y, float z, bool local) {
    // A local move is also scaled: with a scale of 2 along x, an x of 3 moves the matrix by 6.
    m.columns[3] += local ? deltaTransformVector(m, Vector3D{x, y, z}) : Vector3D{x, y, z};
}

void Matrix3DUtils::translateAxis(Matrix3D& m, float distance, const Vector3D& axis) {
    setTranslation(m, axis[0] * distance, axis[1] * distance, axis[2] * distance, false);
}

void Matrix3DUtils::rotateX(Matrix3D& m, double angle, bool local, Pivot pivot) {
    rotateAxis(m, angle, local ? m.columns[0] : axes[0], pivot);
}
void Matrix3DUtils::rotateY(Matrix3D& m, double angle, bool local, Pivot pivot) {
    rotateAxis(m, angle, local ? m.columns[1] : axes[1], pivot);
}
void Matrix3DUtils::rotateZ(Matrix3D& m, double angle, bool local, Pivot pivot) {
    rotateAxis(m, angle, local ? m.columns[2] : axes[2], pivot);
}

void Matrix3DUtils::rotateAxis(Matrix3D& m, double angle, const Vector3D& axis, Pivot pivot) {
    Vector3D center = pivot.value_or(m.columns[3]);
    // Keeps the fourth number of the position at 1 when the center is subtracted and added.
    center[3] = 0;
    double halfAngle = angle * toRadians / 2;
    // `axis` may refer to a column of `m`, so it is used up before `m` changes.
    Vector3D quaternion = normalized(axis) * float(std::sin(halfAngle));
    quaternion[3] = float(std::cos(halfAngle));
    m.columns[3] -= center;
    // Multiplying from the left turns the position about the center too. With the position (3, 0,
    // 0), the pivot (1, 0, 0) and 90 degrees about z, the offset (2, 0, 0) becomes (0, 2, 0) and
    // the position (1, 2, 0).
    m = matrixOf(quaternion) * m;
    m.columns[3] += center;
}

bool Matrix3DUtils::equal(const Matrix3D& a, const Matrix3D& b) {
    // Compares without a tolerance, so a rounding difference in one element is enough for false.
    return std::equal(a.data(), a.data() + 16, b.data());
}

void Matrix3DUtils::interpolateTo(Matrix3D& from, const Matrix3D& to, float fraction) {
    Vector3D scale = interpolate(getScale(from), getScale(to), fraction);
    Vector3D place = interpolate(from.columns[3], to.columns[3], fraction);
    // Overwrites all of `from`, so scale and position had to be computed before and are put back
    // after.
    from = matrixOf(interpolateRotation(quaternionOf(from), quaternionOf(to), fraction));
    for (int i = 0; i < 3; ++i) from.columns[i] *= scale[i];
    from.columns[3] = place;
}

Matrix3D Matrix3DUtils::buildOrthoProjection(float left, float right, float bottom, float top, float near, float far) {
    // Maps x and y to -1 to 1 but depth to 0 to 1: with `near` 1 and `far` 101, a z of 51 becomes
    // 0.5. The two bounds of each pair must differ.
    return Matrix3D{{{2 / (right - left), 0, 0, 0},
                     {0, 2 / (top - bottom), 0, 0},
                     {0, 0, 1 / (far - near), 0},
                     {-(right + left) / (right - left), -(top + bottom) / (top - bottom), -near / (far - near), 1}}};
}

std::array<Vector3D, 3> Matrix3DUtils::decompose(const Matrix3D& m, std::string_view style) {
    Components parts = ::decompose(m);
    Vector3D scale{float(parts.scale[0]), float(parts.scale[1]), float(parts.scale[2])};
    Vector3D position = m.columns[3], rotation = getRotation(m) * float(toRadians);
    // An unknown style keeps the angles computed above.
    if (style == "quaternion") rotation = quaternionOf(m);
    if (style == "axisAngle") rotation = axisAndAngleOf(m);
    return {position, rotation, scale};
}
