#pragma once
#include "engine/core/Drawable3D.h"
#include "engine/core/Matrix3D.h"

#include <map>
#include <string>

// Makes meshes and vertex streams, most of them for particles.
struct MeshUtils {
    using Mesh = std::shared_ptr<Drawable3D>;
    using Stream = std::shared_ptr<VertexBufferSet>;

    static Mesh createSphere(int columns = 20, int rows = 20, float width = 1, float height = 1, float depth = 1);
    // Cube and plane reach from -width to width, and so on. With `back` the cube is seen from within. On a plane the
    // first row of a texture is at the top.
    static Mesh createCube(float width, float height, float depth, bool back = false);
    static Mesh createPlane(float width, float height);
    // A row of vertices along x, without triangles.
    static Mesh createLine(int points, float width);
    // A grid with its middle at the origin. If width and height are 0, all vertices lie at the origin, and a GPU
    // program has to spread them by their `uv`.
    static Mesh createGrid(int columns, int rows, float width, float height);
    static Mesh billboard() { return createGrid(1, 1, 0, 0); }

    // Returns one mesh that consists of many copies of `mesh`, so that all are drawn at once. It has no normals and no
    // random numbers.
    static Mesh mul(const Drawable3D& mesh, int copies = 1);

    // Appends the next corner of a triangle to the mesh, and returns the index of its vertex. If a corner with the same
    // position, `uv` and `suffix` was added before, both share one vertex. `known` remembers the vertices added so far.
    using Known = std::map<std::string, uint16_t>;
    static uint16_t addVertex(Drawable3D& mesh, Known& known, const std::array<float, 3>& xyz,
                              const std::array<float, 2>& uv, const std::string& suffix = {});

    // Barycentric coordinates of each vertex in its triangle: (1, 0, 0), (0, 1, 0) or (0, 0, 1). GPU programs use them
    // to draw the edges of triangles.
    static Stream addBarycentric(const Drawable3D& mesh);
    // The largest distance of a vertex from the origin.
    static float computeRadius(const Drawable3D& mesh);
    static void computeNorm(Drawable3D& mesh);
    // Whether a ray hits one of the triangles, from either side. The ray is given in coordinates of the world.
    static bool rayMeshTest(const Drawable3D& mesh, const Matrix3D& worldMatrix, Vector3D origin, Vector3D direction);

    // Returns a vertex stream with four random numbers from 0 to 1 for each group of `step` vertices, such as the four
    // corners of a particle. All vertices of a group have the same numbers.
    static Stream computeRandom(const Drawable3D& mesh, int step = 4);
    // Returns a vertex stream with a random direction of length 1 for each group of `step` vertices. The y of the
    // directions lies between `rvalsFrom` and `rvalsFrom + rvalsWidth`; the defaults give directions to all sides.
    static Stream computeSphereRandom(int vertices, int step = 4, float rvalsFrom = -1, float rvalsWidth = 2);
    // Returns a random direction of length 1, whose y lies between `rvalsFrom` and `rvalsFrom + rvalsWidth`. If
    // `rotation` is given, it receives the two angles of the direction in radians.
    static Vector3D randomSphere(Vector3D* rotation = nullptr, float rvalsFrom = -1, float rvalsWidth = 2);
    // Returns a vertex stream with a random direction for each group of `step` vertices. The directions begin at the
    // tip of a cone that opens upwards. With `isRandomDir` they lie anywhere within the cone, else on its surface. The
    // larger `height`, the narrower the cone.
    static Stream computeConeRandom(int vertices, float height, bool isRandomDir, int step = 4);
};
