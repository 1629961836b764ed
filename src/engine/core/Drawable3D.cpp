#include "engine/core/Drawable3D.h"

#include "base/Log.h"
#include "engine/core/Instance3D.h"

#include <GLES3/gl3.h>

struct Drawable3D::Stream {
    const char* name;
    std::shared_ptr<VertexBufferSet> Drawable3D::*buffer;
};
const Drawable3D::Stream Drawable3D::streams[] = {
    {"xyz", &Drawable3D::xyz},
    {"uv", &Drawable3D::uv},
    {"color", &Drawable3D::color},
    {"norm", &Drawable3D::norm},
    {"random", &Drawable3D::random},
    {"posAdder", &Drawable3D::posAdder},
    {"velocityShape", &Drawable3D::velocityShape},
};

Drawable3D::~Drawable3D() {
    if (uint32_t vertexArray = vertexArray_.take()) Instance3D::current->deleteVertexArray(vertexArray);
}

void Drawable3D::nameStreams(uint32_t program) {
    for (int i = 0; i < streamCount; ++i) glBindAttribLocation(program, i, streams[i].name);
    glBindAttribLocation(program, streamCount, "color2");
}

uint32_t VertexBufferSet::update() {
    if (needUpload || !buffer.get()) {
        if (bytedata.empty()) buffer.upload(data.data(), data.size() * sizeof data[0]);
        else buffer.upload(bytedata.data(), bytedata.size() * sizeof bytedata[0]);
        needUpload = false;
    }
    return buffer.get();
}

uint32_t IndexBufferSet::update() {
    if (needUpload || !buffer.get()) {
        buffer.upload(data.data(), data.size() * sizeof data[0]);
        largest = data.empty() ? -1 : *std::ranges::max_element(data);
        needUpload = false;
    }
    return buffer.get();
}

// Uploads what has changed, and then draws the triangles.
void Drawable3D::draw() {
    if (!xyz || !indexBufferSet) return;
    IndexBufferSet& triangles = *indexBufferSet;
    Buffers buffers{};  // the id of each stream's buffer, or 0 if the mesh has no such stream; last that of the indices
    buffers[streamCount] = triangles.update();
    for (int i = 0; i < streamCount; ++i) {
        VertexBufferSet* stream = (this->*streams[i].buffer).get();
        if (!stream) continue;
        buffers[i] = stream->update();
        bool hasAllVertices = triangles.largest < stream->num();
        if (!hasAllVertices) return reportMissingVertices(streams[i].name, stream->num());
    }
    select(buffers);
    int count = static_cast<int>(triangles.data.size() / 3);
    bool isLimited = triangles.numTriangles >= 0;
    if (isLimited) count = std::min(count, triangles.numTriangles);
    Instance3D::current->drawTriangles(count);
}

// Reports a mesh whose triangles use vertices that a stream doesn't have. Such a mesh isn't drawn.
void Drawable3D::reportMissingVertices(const char* stream, int vertices) {
    if (hasWarned_) return;
    hasWarned_ = true;
    Log::warn("Drawable3D: expected only indices below " + std::to_string(vertices) + " for " + stream + ", came " +
              std::to_string(indexBufferSet->largest));
}

// Tells the selected vertex array where the attribute at `location` lies in the bound buffer: `numbers` numbers for
// each vertex, the first ones `offset` bytes behind the buffer's start. Packed colours are read as four parts from 0
// to 1.
static void bindAttribute(int location, const VertexBufferSet& stream, int numbers, size_t offset) {
    bool isPackedColor = !stream.bytedata.empty();
    int stride = stream.data32PerVertex * 4;
    const void* start = reinterpret_cast<const void*>(offset);
    glEnableVertexAttribArray(location);
    if (isPackedColor) glVertexAttribPointer(location, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride, start);
    else glVertexAttribPointer(location, numbers, GL_FLOAT, GL_FALSE, stride, start);
}

// Selects a vertex array that reads from these buffers. It is kept for the next frame, and made again only when one of
// the buffers is replaced.
void Drawable3D::select(const Buffers& buffers) {
    if (vertexArray_.get() && buffers == selected_) return Instance3D::current->setVertexArray(vertexArray_.get());
    if (uint32_t old = vertexArray_.take()) Instance3D::current->deleteVertexArray(old);
    selected_ = buffers;
    Instance3D::current->setVertexArray(vertexArray_.make(glGenVertexArrays));
    for (int i = 0; i < streamCount; ++i) {
        if (!buffers[i]) continue;
        const VertexBufferSet& stream = *(this->*streams[i].buffer);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[i]);
        bindAttribute(i, stream, stream.data32PerVertex, 0);
        bool hasSecondColor = &stream == color.get() && stream.data32PerVertex == 2;
        if (hasSecondColor) bindAttribute(streamCount, stream, 1, sizeof(uint32_t));
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[streamCount]);
}
