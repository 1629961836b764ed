#pragma once
#include "engine/core/Drawable3D.h"

// Makes meshes, most of them for particles.
struct MeshUtils {
    using Mesh = std::shared_ptr<Drawable3D>;
    using Stream = std::shared_ptr<VertexBufferSet>;

    static Mesh createSphere(int columns = 20, int rows = 20, float width = 1, float height = 1, float depth = 1);
    // From -width to width and so on. `back` turns its faces inwards.
    static Mesh createCube(float width, float height, float depth, bool back = false);
    // From -width to width and from -height to height, with the first row of a texture at the top.
    static Mesh createPlane(float width, float height);
    // Points only.
    static Mesh createLine(int points, float width);
    // About the origin. Without a size all vertices lie there, and a program spreads them by their `uv`.
    static Mesh createGrid(int columns, int rows, float width, float height);
    static Mesh billboard() { return createGrid(1, 1, 0, 0); }

    // Many copies of a mesh in one, to draw them at once. Normals and random numbers are not copied.
    static Mesh mul(const Drawable3D& mesh, int copies = 1);

    static void addBarycentric(Drawable3D& mesh);
    static void computeRadius(Drawable3D& mesh);
    static void computeNorm(Drawable3D& mesh);

    // Four random numbers from 0 to 1 for each vertex. These and the following are the same for `step` vertices in a
    // row, like the corners of one particle.
    static Stream computeRandom(const Drawable3D& mesh, int step = 4);
    // Directions to all sides, or with a height between `from` and `from + width`.
    static Stream computeSphereRandom(int vertices, int step = 4, float from = -1, float width = 2);
    // Directions up to the rim of a cone of this height, or anywhere within it.
    static Stream computeConeRandom(int vertices, float height, bool isRandomDir, int step = 4);
};
