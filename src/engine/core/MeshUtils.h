#pragma once
#include "engine/core/Drawable3D.h"
#include "engine/core/Matrix3D.h"

#include <map>
#include <string>

// Makes meshes, most of them for particles.
struct MeshUtils {
    using Mesh = std::shared_ptr<Drawable3D>;
    using Stream = std::shared_ptr<VertexBufferSet>;

    static Mesh createSphere(int columns = 20, int rows = 20, float width = 1, float height = 1, float depth = 1);
    // From -width to width and so on; a plane has the first row of a texture at its top.
    static Mesh createCube(float width, float height, float depth, bool back = false);  // `back`: seen from within
    static Mesh createPlane(float width, float height);
    // Points only.
    static Mesh createLine(int points, float width);
    // About the origin. Without a size all vertices lie there, and a program spreads them by their `uv`.
    static Mesh createGrid(int columns, int rows, float width, float height);
    static Mesh billboard() { return createGrid(1, 1, 0, 0); }

    // Many copies of a mesh in one, to draw them at once. Normals and random numbers are not copied.
    static Mesh mul(const Drawable3D& mesh, int copies = 1);

    // One more corner of the mesh's triangles. Corners that are the same in all share one vertex.
    using Known = std::map<std::string, uint16_t>;
    static uint16_t addVertex(Drawable3D& mesh, Known& known, const std::array<float, 3>& xyz,
                              const std::array<float, 2>& uv, const std::string& suffix = {});

    // For programs that draw edges: which corner of its triangle each vertex is.
    static Stream addBarycentric(const Drawable3D& mesh);
    // How far the mesh reaches from its origin.
    static float computeRadius(const Drawable3D& mesh);
    static void computeNorm(Drawable3D& mesh);
    // Whether a line through the world meets one of the triangles, from either side.
    static bool rayMeshTest(const Drawable3D& mesh, const Matrix3D& worldMatrix, Vector3D origin, Vector3D direction);

    // Four random numbers from 0 to 1 for each vertex. These and the following are the same for `step` vertices in a
    // row, like the corners of one particle.
    static Stream computeRandom(const Drawable3D& mesh, int step = 4);
    // Directions to all sides, or only in a band: its lowest height, of -1 to 1, and how high it is.
    static Stream computeSphereRandom(int vertices, int step = 4, float rvalsFrom = -1, float rvalsWidth = 2);
    // One such direction; `rotation` gets its two angles.
    static Vector3D randomSphere(Vector3D* rotation = nullptr, float rvalsFrom = -1, float rvalsWidth = 2);
    // Directions up to the rim of a cone of this height, or anywhere within it.
    static Stream computeConeRandom(int vertices, float height, bool isRandomDir, int step = 4);
};
