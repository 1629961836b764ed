#pragma once
#include "engine/core/GpuBuffer.h"

#include <memory>
#include <vector>

// One list of numbers for the vertices of a mesh.
struct VertexBufferSet {
    explicit VertexBufferSet(int data32PerVertex, std::vector<float> data = {})
        : data32PerVertex(data32PerVertex), data(std::move(data)) {}
    int num() const { return static_cast<int>((bytedata.empty() ? data.size() : bytedata.size()) / data32PerVertex); }
    uint32_t update();  // the buffer, with all that was changed

    const int data32PerVertex;
    std::vector<float> data;
    std::vector<uint32_t> bytedata;  // or colours, each of which a program reads as four parts from 0 to 1
    bool needUpload = true;          // whoever changes the numbers says so
    GpuBuffer buffer{GpuBuffer::Vertices};
};

// The triangles of a mesh, three vertices each.
struct IndexBufferSet {
    explicit IndexBufferSet(std::vector<uint16_t> data = {}) : data(std::move(data)) {}
    uint32_t update();

    std::vector<uint16_t> data;
    bool needUpload = true;
    int numTriangles = -1;  // drawn from the first one on; -1 are all
    int largest = -1;       // index of all that were uploaded
    GpuBuffer buffer{GpuBuffer::Indices};
};

// A mesh. Several meshes may share a stream. A program finds the streams under the names they have here;
// the second colour of a stream of two is `color2`.
class Drawable3D {
public:
    Drawable3D() = default;
    ~Drawable3D();
    Drawable3D(const Drawable3D&) = delete;
    Drawable3D& operator=(const Drawable3D&) = delete;

    // Draws it with the program that is set.
    void draw();
    // Gives the streams that a program asks for their places, before it is linked.
    static void nameStreams(uint32_t program);

    std::shared_ptr<IndexBufferSet> indexBufferSet;
    std::shared_ptr<VertexBufferSet> xyz, uv, color, norm, random, posAdder, velocityShape;

private:
    static constexpr int streamCount = 7;
    struct Stream;
    static const Stream streams[streamCount];
    using Buffers = std::array<uint32_t, streamCount + 1>;  // of the streams, then of the triangles
    void select(const Buffers& buffers);

    GpuObject vertexArray_;
    Buffers selected_{};
    bool refused_ = false;
};
