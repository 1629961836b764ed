#pragma once
#include "engine/core/Drawable3D.h"

// Makes meshes, most of them for particles.
struct MeshUtils {
    using Mesh = std::shared_ptr<Drawable3D>;
    using Stream = std::shared_ptr<VertexBufferSet>;

    static Mesh createSphere(int columns = 20, int rows = 20, float width = 1, float height = 1, float depth = 1);
    // From -width to width and so on; a plane has the first row of a texture at its top.
    static Mesh createCube(float width, float height, float depth);
    static Mesh createPlane(float width, float height);
    // Points only.
    static Mesh createLine(int points, float width);
    // About the origin. Without a size all vertices lie there, and a program spreads them by their `uv`.
    static Mesh createGrid(int columns, int rows, float width, float height);
    static Mesh billboard() { return createGrid(1, 1, 0, 0); }

    // Many copies of a mesh in one, to draw them at once. Normals and random numbers are not copied.
    static Mesh mul(const Drawable3D& mesh, int copies = 1);

    // Four random numbers from 0 to 1 for each vertex. These and the following are the same for `step` vertices in a
    // row, like the corners of one particle.
    static Stream computeRandom(const Drawable3D& mesh, int step = 4);
    // Directions to all sides.
    static Stream computeSphereRandom(int vertices, int step = 4);
    // Directions up to the rim of a cone of this height, or anywhere within it.
    static Stream computeConeRandom(int vertices, float height, bool isRandomDir, int step = 4);
};
