#include "engine/core/MeshUtils.h"

#include "base/number.h"
#include "base/random.h"

#include <numbers>
#include <random>

namespace {

constexpr float fullCircle = 2 * std::numbers::pi_v<float>;  // in radians

using Numbers = std::vector<float>;

// `width` is how many numbers belong to each vertex.
MeshUtils::Stream stream(int width, Numbers numbers) {
    return std::make_shared<VertexBufferSet>(width, std::move(numbers));
}

MeshUtils::Mesh mesh(Numbers xyz, Numbers uv, std::vector<uint16_t> triangles) {
    auto made = std::make_shared<Drawable3D>();
    made->xyz = stream(3, std::move(xyz));
    made->uv = stream(2, std::move(uv));
    made->indexBufferSet = std::make_shared<IndexBufferSet>(std::move(triangles));
    return made;
}

// Makes a stream in which each group of `step` vertices has the same `width` numbers. `next` returns the numbers of the
// next group; it takes a function that returns random numbers from 0 to 1. Two meshes of the same size get the same
// random numbers, so that the layers of one effect move together.
template <class F> MeshUtils::Stream grouped(int width, int vertices, int step, F next) {
    std::seed_seq seed{width, vertices, step};
    std::mt19937 generator(seed);
    auto chance = [&] { return std::uniform_real_distribution<float>()(generator); };
    Numbers numbers;
    for (int i = 0; i < vertices; i += step) {
        Vector3D group = next(chance);
        for (int vertex = i; vertex < std::min(vertices, i + step); ++vertex)
            for (int k = 0; k < width; ++k) numbers.push_back(group[k]);
    }
    return stream(width, std::move(numbers));
}

// The position of a vertex, or the origin if the mesh has no such vertex.
Vector3D positionOf(const Numbers& xyz, uint16_t vertex) {
    size_t at = 3 * size_t(vertex);
    return at + 2 < xyz.size() ? Vector3D{xyz[at], xyz[at + 1], xyz[at + 2], 0} : Vector3D{};
}

// The indices of the three vertices of each triangle.
using Triangle = std::array<uint16_t, 3>;
std::vector<Triangle> trianglesOf(const Drawable3D& mesh) {
    std::vector<Triangle> triangles;
    if (!mesh.indexBufferSet || !mesh.xyz) return triangles;
    const std::vector<uint16_t>& indices = mesh.indexBufferSet->data;
    for (size_t i = 0; i + 2 < indices.size(); i += 3)
        triangles.push_back({indices[i], indices[i + 1], indices[i + 2]});
    return triangles;
}

// A random direction of length 1, see MeshUtils::randomSphere.
template <class F> Vector3D randomDirection(F chance, Vector3D* rotation, float from, float width) {
    float y = width * float(chance()) + from;
    float distanceFromAxis = std::sqrt(std::max(0.f, 1 - y * y));
    float angle = fullCircle * float(chance());
    if (rotation) *rotation = Vector3D{std::asin(y), angle};
    return Vector3D{std::cos(angle) * distanceFromAxis, y, std::sin(angle) * distanceFromAxis};
}

// Appends two triangles for the cell of a grid with these four corners.
void addCell(std::vector<uint16_t>& triangles, int corner, int neighbour, int opposite, int otherNeighbour) {
    for (int index : {corner, neighbour, otherNeighbour, neighbour, opposite, otherNeighbour})
        triangles.push_back(uint16_t(index));
}

}  // namespace

MeshUtils::Mesh MeshUtils::createSphere(int columns, int rows, float width, float height, float depth) {
    Numbers xyz, uv;
    std::vector<uint16_t> triangles;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            float u = float(column) / float(columns), v = float(row) / float(rows);
            float latitude = fullCircle * (v / 2 - 0.25f);  // from -90 degrees in the first row to 90 in the last one
            float longitude = fullCircle * float(column) / float(columns);
            float radius = std::cos(latitude);
            xyz.insert(xyz.end(), {std::cos(longitude) * radius * width, std::sin(latitude) * height,
                                   std::sin(longitude) * radius * depth});
            uv.insert(uv.end(), {u, v});
            bool hasCell = row > 0 && column > 0;  // to the left of this vertex and below it
            if (!hasCell) continue;
            int vertex = row * (columns + 1) + column, below = vertex - (columns + 1);
            addCell(triangles, vertex, vertex - 1, below - 1, below);
        }
    Mesh sphere = mesh(xyz, std::move(uv), std::move(triangles));
    sphere->norm = stream(3, std::move(xyz));  // the normals point away from the middle, like the positions
    return sphere;
}

MeshUtils::Mesh MeshUtils::createCube(float width, float height, float depth, bool back) {
    // The corners of the twelve triangles. Three signs tell on which side of the origin a corner lies along x, y and z,
    // two digits are its `uv`.
    constexpr const char* corners[] = {"+++10", "-+-01", "++-11", "+++10", "-++00", "-+-01", "---00", "+-+11", "+--10",
                                       "--+01", "+-+11", "---00", "+-+01", "-++10", "+++00", "-++10", "+-+01", "--+11",
                                       "-+-00", "---01", "++-10", "---01", "+--11", "++-10", "---11", "-++00", "--+01",
                                       "-++00", "---11", "-+-10", "+-+11", "+++10", "++-00", "++-00", "+--01", "+-+11"};
    Numbers xyz, uv;
    std::vector<uint16_t> triangles;
    for (const char* corner : corners) {
        const float sizes[] = {width, height, depth};
        for (int k = 0; k < 3; ++k) xyz.push_back(corner[k] == '+' ? sizes[k] : -sizes[k]);
        for (int k : {3, 4}) uv.push_back(float(corner[k] - '0'));
        triangles.push_back(uint16_t(triangles.size()));
    }
    if (back)  // a triangle is seen from one side only, and the order of its corners decides which
        for (size_t i = 0; i < triangles.size(); i += 3) std::swap(triangles[i + 1], triangles[i + 2]);
    return mesh(std::move(xyz), std::move(uv), std::move(triangles));
}

MeshUtils::Mesh MeshUtils::createPlane(float w, float h) {
    return mesh({-w, -h, 0, w, -h, 0, -w, h, 0, w, h, 0}, {0, 1, 1, 1, 0, 0, 1, 0}, {0, 1, 2, 1, 3, 2});
}

MeshUtils::Mesh MeshUtils::createLine(int points, float width) {
    auto line = std::make_shared<Drawable3D>();
    Numbers xyz;
    for (int i = 0; i < points; ++i) {
        float share = float(i) / float(std::max(1, points - 1));
        xyz.insert(xyz.end(), {(share - 0.5f) * width, 0, 0});
    }
    line->xyz = stream(3, std::move(xyz));
    return line;
}

MeshUtils::Mesh MeshUtils::createGrid(int columns, int rows, float width, float height) {
    Numbers xyz, uv;
    std::vector<uint16_t> triangles;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            float u = float(column) / float(columns), v = float(row) / float(rows);
            xyz.insert(xyz.end(), {(u - 0.5f) * width, (v - 0.5f) * height, 0});
            uv.insert(uv.end(), {u, v});
            bool hasCell = row < rows && column < columns;  // to the right of this vertex and above it
            if (!hasCell) continue;
            int vertex = row * (columns + 1) + column, above = vertex + columns + 1;
            addCell(triangles, vertex, vertex + 1, above + 1, above);
        }
    return mesh(std::move(xyz), std::move(uv), std::move(triangles));
}

// Repeats the numbers of each vertex stream, and then the triangles, which in each copy use the vertices of that copy.
MeshUtils::Mesh MeshUtils::mul(const Drawable3D& mesh, int copies) {
    constexpr int mostVertices = 65536;  // an index has 16 bits
    auto all = std::make_shared<Drawable3D>();
    int vertices = mesh.xyz->num();
    copies = std::min(copies, mostVertices / std::max(1, vertices));
    for (auto member : {&Drawable3D::xyz, &Drawable3D::uv, &Drawable3D::color}) {
        const Stream& original = mesh.*member;
        if (!original) continue;
        Stream repeated = stream(original->data32PerVertex, {});
        for (int copy = 0; copy < copies; ++copy)
            repeated->data.insert(repeated->data.end(), original->data.begin(), original->data.end());
        all.get()->*member = repeated;
    }
    all->indexBufferSet = std::make_shared<IndexBufferSet>();
    if (!mesh.indexBufferSet) return all;
    for (int copy = 0; copy < copies; ++copy)
        for (uint16_t index : mesh.indexBufferSet->data)
            all->indexBufferSet->data.push_back(uint16_t(index + copy * vertices));
    return all;
}

uint16_t MeshUtils::addVertex(Drawable3D& mesh, Known& known, const std::array<float, 3>& xyz,
                              const std::array<float, 2>& uv, const std::string& suffix) {
    if (!mesh.xyz) {
        mesh.xyz = stream(3, {});
        mesh.uv = stream(2, {});
    }
    if (!mesh.indexBufferSet) mesh.indexBufferSet = std::make_shared<IndexBufferSet>();
    std::string key;
    for (float number : {xyz[0], xyz[1], xyz[2], uv[0], uv[1]}) key += numberText(double(number)) + ",";
    auto nextIndex = uint16_t(mesh.xyz->num());
    auto [entry, isNew] = known.try_emplace(key + suffix, nextIndex);
    if (isNew) {
        mesh.xyz->data.insert(mesh.xyz->data.end(), xyz.begin(), xyz.end());
        mesh.uv->data.insert(mesh.uv->data.end(), uv.begin(), uv.end());
    }
    uint16_t index = entry->second;
    mesh.indexBufferSet->data.push_back(index);
    return index;
}

MeshUtils::Stream MeshUtils::addBarycentric(const Drawable3D& mesh) {
    Numbers coordinates(mesh.xyz ? mesh.xyz->data.size() : 0);
    for (const Triangle& triangle : trianglesOf(mesh))
        for (size_t corner = 0; corner < 3; ++corner) {
            size_t start = 3 * size_t(triangle[corner]);
            bool isInMesh = start + 3 <= coordinates.size();
            if (!isInMesh) continue;
            for (size_t k = 0; k < 3; ++k) coordinates[start + k] = k == corner ? 1 : 0;
        }
    return stream(3, std::move(coordinates));
}

float MeshUtils::computeRadius(const Drawable3D& mesh) {
    float longest = 0;
    for (const Triangle& triangle : trianglesOf(mesh))
        for (uint16_t vertex : triangle) longest = std::max(longest, length(positionOf(mesh.xyz->data, vertex)));
    return longest;
}

// The normal of a vertex is the average of the normals of its triangles. Larger triangles count for more, because the
// cross product of two sides is as long as the triangle is large.
void MeshUtils::computeNorm(Drawable3D& mesh) {
    std::vector<Vector3D> normals(mesh.xyz ? size_t(mesh.xyz->num()) : 0);
    for (const auto& [first, second, third] : trianglesOf(mesh)) {
        Vector3D a = positionOf(mesh.xyz->data, first), b = positionOf(mesh.xyz->data, second);
        Vector3D normal = cross(a - positionOf(mesh.xyz->data, third), a - b);
        for (uint16_t vertex : {first, second, third})
            if (vertex < normals.size()) normals[vertex] += normal;
    }
    Numbers numbers;
    for (const Vector3D& normal : normals)
        for (int k = 0; k < 3; ++k) numbers.push_back(length(normal) > 0 ? normal[k] / length(normal) : 0);
    mesh.norm = stream(3, std::move(numbers));
}

// Whether a ray hits the triangle with the corner `a` and the sides `side1` and `side2` from there. This is the test by
// Möller and Trumbore: it computes the place of the hit as shares `u` and `v` of the two sides, both times
// `determinant`.
static bool hitsTriangle(const Vector3D& origin, const Vector3D& direction, const Vector3D& a, const Vector3D& side1,
                         const Vector3D& side2) {
    constexpr float parallel = 0.0001f;  // with a smaller determinant the ray runs along the triangle's plane
    Vector3D normal = cross(direction, side2), fromCorner = origin - a;
    float determinant = dot(side1, normal);
    if (determinant < 0) {
        determinant = -determinant;
        fromCorner = -fromCorner;
    }
    float u = dot(fromCorner, normal), v = dot(direction, cross(fromCorner, side1));
    return determinant >= parallel && u >= 0 && u <= determinant && v >= 0 && u + v <= determinant;
}

bool MeshUtils::rayMeshTest(const Drawable3D& mesh, const Matrix3D& worldMatrix, Vector3D origin, Vector3D direction) {
    // The ray is converted into the coordinates of the mesh. A 1 as the fourth number lets the matrix move the vector,
    // a 0 lets it only rotate and scale the vector.
    Matrix3D fromWorld = worldMatrix.inverse();
    origin[3] = 1;
    direction[3] = 0;
    origin = fromWorld * origin;
    direction = fromWorld * direction;
    for (const auto& [first, second, third] : trianglesOf(mesh)) {
        Vector3D a = positionOf(mesh.xyz->data, first);
        Vector3D b = positionOf(mesh.xyz->data, second), c = positionOf(mesh.xyz->data, third);
        if (hitsTriangle(origin, direction, a, b - a, c - a)) return true;
    }
    return false;
}

MeshUtils::Stream MeshUtils::computeRandom(const Drawable3D& mesh, int step) {
    return grouped(4, mesh.xyz->num(), step, [](auto chance) {
        return Vector3D{chance(), chance(), chance(), chance()};
    });
}

Vector3D MeshUtils::randomSphere(Vector3D* rotation, float rvalsFrom, float rvalsWidth) {
    return randomDirection(chance, rotation, rvalsFrom, rvalsWidth);
}

MeshUtils::Stream MeshUtils::computeSphereRandom(int vertices, int step, float rvalsFrom, float rvalsWidth) {
    return grouped(3, vertices, step,
                   [&](auto chance) { return randomDirection(chance, nullptr, rvalsFrom, rvalsWidth); });
}

MeshUtils::Stream MeshUtils::computeConeRandom(int vertices, float height, bool isRandomDir, int step) {
    float toLengthOne = 1 / std::sqrt(height * height + 1);
    return grouped(3, vertices, step, [&](auto chance) {
        float angle = fullCircle * chance(), radius = 1;
        if (isRandomDir) radius = chance() + chance();
        if (radius > 1) radius = 2 - radius;  // the sum of two random numbers spreads the points evenly over the circle
        return Vector3D{std::cos(angle) * toLengthOne * radius, height * toLengthOne,
                        std::sin(angle) * toLengthOne * radius};
    });
}
