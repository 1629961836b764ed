#pragma once
#include "engine/core/GpuBuffer.h"

#include <memory>
#include <vector>

// One vertex stream of a mesh: a few numbers for each vertex, such as its position or its colour.
struct VertexBufferSet {
    explicit VertexBufferSet(int data32PerVertex, std::vector<float> data = {})
        : data32PerVertex(data32PerVertex), data(std::move(data)) {}
    int num() const { return static_cast<int>((bytedata.empty() ? data.size() : bytedata.size()) / data32PerVertex); }
    uint32_t update();  // uploads the numbers if they have changed, and returns the id of the GPU buffer

    const int data32PerVertex;  // numbers for each vertex
    std::vector<float> data;
    std::vector<uint32_t> bytedata;  // if not empty, used instead of `data`: packed colours of four bytes each
    bool needUpload = true;          // to be set by code that changes the numbers
    GpuBuffer buffer{GpuBuffer::Vertices};
};

// The triangles of a mesh: three indices of vertices for each.
struct IndexBufferSet {
    explicit IndexBufferSet(std::vector<uint16_t> data = {}) : data(std::move(data)) {}
    uint32_t update();  // uploads the indices if they have changed, and returns the id of the GPU buffer

    std::vector<uint16_t> data;
    bool needUpload = true;
    int numTriangles = -1;  // how many triangles are drawn, from the first one on; -1 draws all
    int largest = -1;       // the largest index that was uploaded
    GpuBuffer buffer{GpuBuffer::Indices};
};

// A mesh: its triangles and its vertex streams. Several meshes may share a stream. GPU programs read the streams by the
// names of the members below. If `color` has two numbers for each vertex, programs read the second one as `color2`.
class Drawable3D {
public:
    Drawable3D() = default;
    ~Drawable3D();
    Drawable3D(const Drawable3D&) = delete;
    Drawable3D& operator=(const Drawable3D&) = delete;

    // Draws the mesh with the GPU program that is selected at the moment.
    void draw();
    // Binds the names of the streams to attribute locations. Has to be called before the program is linked.
    static void nameStreams(uint32_t program);

    std::shared_ptr<IndexBufferSet> indexBufferSet;
    std::shared_ptr<VertexBufferSet> xyz, uv, color, norm, random, posAdder, velocityShape;

private:
    static constexpr int streamCount = 7;
    struct Stream;
    static const Stream streams[streamCount];
    using Buffers = std::array<uint32_t, streamCount + 1>;  // ids of the streams' buffers, then of the triangles' one
    void select(const Buffers& buffers);
    void reportMissingVertices(const char* stream, int vertices);

    GpuObject vertexArray_;
    Buffers selected_{};      // the buffers that the vertex array was made for
    bool hasWarned_ = false;  // so that a damaged mesh is reported once, and not in each frame
};
