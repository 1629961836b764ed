#pragma once
#include <cmath>

using Vector3D = float __attribute__((vector_size(16)));  // x, y, z, w

inline float dot(const Vector3D& a, const Vector3D& b) { return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]; }
inline Vector3D cross(const Vector3D& a, const Vector3D& b) {
    return Vector3D{a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0], 0};
}
inline float length(const Vector3D& v) { return std::sqrt(dot(v, v)); }

// A 4 x 4 matrix that is multiplied with column vectors. Columns 0 to 2 are the axes, column 3 is the translation. The
// operator [] counts down the columns: elements 0 and 5 are the scale along x and y, 12 and 13 the translation.
struct Matrix3D {
    Vector3D columns[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    float operator[](int element) const { return columns[element / 4][element % 4]; }
    const float* data() const { return reinterpret_cast<const float*>(columns); }

    Vector3D operator*(const Vector3D& v) const {
        return columns[0] * v[0] + columns[1] * v[1] + columns[2] * v[2] + columns[3] * v[3];
    }
    Matrix3D operator*(const Matrix3D& m) const {
        return {{*this * m.columns[0], *this * m.columns[1], *this * m.columns[2], *this * m.columns[3]}};
    }
    // All elements are 0 if the matrix has no inverse, as with a scale of 0.
    Matrix3D inverse() const;
};

// A matrix taken apart. It is applied in this order: scale, rotation about x, then about y, then about z, translation.
struct Components {
    double position[3] = {0, 0, 0};
    double rotation[3] = {0, 0, 0};  // in degrees
    double scale[3] = {1, 1, 1};

    Matrix3D recompose() const;
};
Components decompose(const Matrix3D& matrix);
