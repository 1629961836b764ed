#include "engine/core/MeshUtils.h"

#include "base/number.h"
#include "base/random.h"

#include <numbers>
#include <random>

namespace {

constexpr float turn = 2 * std::numbers::pi_v<float>;

using Numbers = std::vector<float>;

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

// The same numbers for each vertex of a group. Meshes of as many groups have the same ones: layers of one effect move
// together.
template <class F> MeshUtils::Stream grouped(int width, int vertices, int step, F next) {
    std::seed_seq seed{width, vertices, step};
    std::mt19937 row(seed);
    auto chance = [&] { return std::uniform_real_distribution<float>()(row); };
    Numbers numbers;
    for (int i = 0; i < vertices; i += step) {
        Vector3D group = next(chance);
        for (int vertex = i; vertex < std::min(vertices, i + step); ++vertex)
            for (int k = 0; k < width; ++k) numbers.push_back(group[k]);
    }
    return stream(width, std::move(numbers));
}

Vector3D place(const Numbers& xyz, uint16_t vertex) {
    size_t at = 3 * size_t(vertex);
    return at + 2 < xyz.size() ? Vector3D{xyz[at], xyz[at + 1], xyz[at + 2], 0} : Vector3D{};
}

// Calls it with the three vertices of each triangle, until it says that this is enough.
template <class F> bool anyTriangle(const Drawable3D& mesh, F f) {
    if (!mesh.indexBufferSet || !mesh.xyz) return false;
    const std::vector<uint16_t>& all = mesh.indexBufferSet->data;
    for (size_t i = 0; i + 2 < all.size(); i += 3)
        if (f(std::array{all[i], all[i + 1], all[i + 2]})) return true;
    return false;
}

}  // namespace

MeshUtils::Mesh MeshUtils::createSphere(int columns, int rows, float width, float height, float depth) {
    Numbers xyz, uv;
    std::vector<uint16_t> triangles;
    for (int i = 0; i <= rows; ++i)
        for (int j = 0; j <= columns; ++j) {
            float latitude = turn * (float(i) / float(rows) / 2 - 0.25f), longitude = turn * float(j) / float(columns);
            float around = std::cos(latitude);
            for (float x : {std::cos(longitude) * around * width, std::sin(latitude) * height,
                            std::sin(longitude) * around * depth})
                xyz.push_back(x);
            for (float x : {float(j) / float(columns), float(i) / float(rows)}) uv.push_back(x);
            int k = i * (columns + 1) + j, below = k - columns - 1;
            if (i > 0 && j > 0)
                for (int index : {k, k - 1, below, k - 1, below - 1, below}) triangles.push_back(uint16_t(index));
        }
    auto made = mesh(xyz, std::move(uv), std::move(triangles));
    made->norm = stream(3, std::move(xyz));
    return made;
}

MeshUtils::Mesh MeshUtils::createCube(float width, float height, float depth, bool back) {
    // The corners of each triangle: on which sides they lie, and their place in the texture.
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
    for (size_t i = 0; back && i < triangles.size(); i += 3) std::swap(triangles[i + 1], triangles[i + 2]);
    return mesh(std::move(xyz), std::move(uv), std::move(triangles));
}

MeshUtils::Mesh MeshUtils::createPlane(float w, float h) {
    return mesh({-w, -h, 0, w, -h, 0, -w, h, 0, w, h, 0}, {0, 1, 1, 1, 0, 0, 1, 0}, {0, 1, 2, 1, 3, 2});
}

MeshUtils::Mesh MeshUtils::createLine(int points, float width) {
    auto made = std::make_shared<Drawable3D>();
    Numbers xyz;
    for (int i = 0; i < points; ++i)
        for (float x : {(float(i) / float(std::max(1, points - 1)) - 0.5f) * width, 0.f, 0.f}) xyz.push_back(x);
    made->xyz = stream(3, std::move(xyz));
    return made;
}

MeshUtils::Mesh MeshUtils::createGrid(int columns, int rows, float width, float height) {
    Numbers xyz, uv;
    std::vector<uint16_t> triangles;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            float u = float(column) / float(columns), v = float(row) / float(rows);
            for (float x : {(u - 0.5f) * width, (v - 0.5f) * height, 0.f}) xyz.push_back(x);
            for (float x : {u, v}) uv.push_back(x);
            int a = row * (columns + 1) + column, above = a + columns + 1;
            if (row < rows && column < columns)
                for (int index : {a, a + 1, above, a + 1, above + 1, above}) triangles.push_back(uint16_t(index));
        }
    return mesh(std::move(xyz), std::move(uv), std::move(triangles));
}

MeshUtils::Mesh MeshUtils::mul(const Drawable3D& one, int copies) {
    auto all = std::make_shared<Drawable3D>();
    int vertices = one.xyz->num();
    copies = std::min(copies, 65536 / std::max(1, vertices));
    for (auto part : {&Drawable3D::xyz, &Drawable3D::uv, &Drawable3D::color}) {
        if (!(one.*part)) continue;
        all.get()->*part = stream((one.*part)->data32PerVertex, {});
        const Numbers& numbers = (one.*part)->data;
        Numbers& repeated = (all.get()->*part)->data;
        for (int copy = 0; copy < copies; ++copy) repeated.insert(repeated.end(), numbers.begin(), numbers.end());
    }
    all->indexBufferSet = std::make_shared<IndexBufferSet>();
    for (int copy = 0; one.indexBufferSet && copy < copies; ++copy)
        for (uint16_t index : one.indexBufferSet->data)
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
    for (float x : {xyz[0], xyz[1], xyz[2], uv[0], uv[1]}) key += numberText(double(x)) + ",";
    auto [at, isNew] = known.try_emplace(key + suffix, uint16_t(mesh.xyz->num()));
    if (isNew) {
        mesh.xyz->data.insert(mesh.xyz->data.end(), xyz.begin(), xyz.end());
        mesh.uv->data.insert(mesh.uv->data.end(), uv.begin(), uv.end());
    }
    mesh.indexBufferSet->data.push_back(at->second);
    return at->second;
}

MeshUtils::Stream MeshUtils::addBarycentric(const Drawable3D& mesh) {
    Numbers corners(mesh.xyz ? mesh.xyz->data.size() : 0);
    anyTriangle(mesh, [&](const auto& triangle) {
        for (size_t corner = 0; corner < 3; ++corner)
            for (size_t k = 0, at = 3 * size_t(triangle[corner]); k < 3 && at + k < corners.size(); ++k)
                corners[at + k] = float(k == corner);
        return false;
    });
    return stream(3, std::move(corners));
}

float MeshUtils::computeRadius(const Drawable3D& mesh) {
    float longest = 0;
    anyTriangle(mesh, [&](const auto& triangle) {
        for (uint16_t vertex : triangle) longest = std::max(longest, length(place(mesh.xyz->data, vertex)));
        return false;
    });
    return longest;
}

// The larger a triangle, the more it turns the normals of its corners.
void MeshUtils::computeNorm(Drawable3D& mesh) {
    std::vector<Vector3D> normals(mesh.xyz ? size_t(mesh.xyz->num()) : 0);
    anyTriangle(mesh, [&](const auto& triangle) {
        Vector3D a = place(mesh.xyz->data, triangle[0]), b = place(mesh.xyz->data, triangle[1]);
        Vector3D turned = cross(a - place(mesh.xyz->data, triangle[2]), a - b);
        for (uint16_t vertex : triangle)
            if (vertex < normals.size()) normals[vertex] += turned;
        return false;
    });
    Numbers numbers;
    for (const Vector3D& normal : normals)
        for (int k = 0; k < 3; ++k) numbers.push_back(length(normal) > 0 ? normal[k] / length(normal) : 0);
    mesh.norm = stream(3, std::move(numbers));
}

bool MeshUtils::rayMeshTest(const Drawable3D& mesh, const Matrix3D& worldMatrix, Vector3D origin, Vector3D direction) {
    constexpr float edgeOn = 0.0001f;
    Matrix3D inwards = worldMatrix.inverse();
    origin[3] = 1;
    direction[3] = 0;
    origin = inwards * origin;
    direction = inwards * direction;
    return anyTriangle(mesh, [&](const auto& triangle) {
        Vector3D a = place(mesh.xyz->data, triangle[0]);
        Vector3D e1 = place(mesh.xyz->data, triangle[1]) - a, e2 = place(mesh.xyz->data, triangle[2]) - a;
        Vector3D p = cross(direction, e2), t = origin - a;
        float det = dot(e1, p);
        if (det < 0) {
            det = -det;
            t = -t;
        }
        float u = dot(t, p), v = dot(direction, cross(t, e1));
        return det >= edgeOn && u >= 0 && u <= det && v >= 0 && u + v <= det;
    });
}

MeshUtils::Stream MeshUtils::computeRandom(const Drawable3D& mesh, int step) {
    return grouped(4, mesh.xyz->num(), step, [](auto chance) {
        return Vector3D{chance(), chance(), chance(), chance()};
    });
}

template <class F> static Vector3D direction(F chance, Vector3D* rotation, float from, float width) {
    float height = width * float(chance()) + from, around = std::sqrt(std::max(0.f, 1 - height * height));
    float angle = turn * float(chance());
    if (rotation) *rotation = Vector3D{std::asin(height), angle};
    return Vector3D{std::cos(angle) * around, height, std::sin(angle) * around};
}

Vector3D MeshUtils::randomSphere(Vector3D* rotation, float rvalsFrom, float rvalsWidth) {
    return direction(chance, rotation, rvalsFrom, rvalsWidth);
}

MeshUtils::Stream MeshUtils::computeSphereRandom(int vertices, int step, float rvalsFrom, float rvalsWidth) {
    return grouped(3, vertices, step, [&](auto chance) { return direction(chance, nullptr, rvalsFrom, rvalsWidth); });
}

MeshUtils::Stream MeshUtils::computeConeRandom(int vertices, float height, bool isRandomDir, int step) {
    float shrink = 1 / std::sqrt(height * height + 1);
    return grouped(3, vertices, step, [&](auto chance) {
        float angle = turn * chance(), out = isRandomDir ? chance() + chance() : 1;
        if (out > 1) out = 2 - out;
        return Vector3D{std::cos(angle) * shrink * out, height * shrink, std::sin(angle) * shrink * out};
    });
}
