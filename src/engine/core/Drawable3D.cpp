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
    if (uint32_t made = vertexArray_.take()) Instance3D::current->deleteVertexArray(made);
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

void Drawable3D::draw() {
    if (!xyz || !indexBufferSet) return;
    IndexBufferSet& triangles = *indexBufferSet;
    Buffers buffers{};
    buffers[streamCount] = triangles.update();
    for (int i = 0; i < streamCount; ++i) {
        VertexBufferSet* stream = (this->*streams[i].buffer).get();
        if (!stream) continue;
        buffers[i] = stream->update();
        if (triangles.largest < stream->num()) continue;
        if (!std::exchange(refused_, true)) {
            Log::warn("Drawable3D: expected less than " + std::to_string(stream->num()) + " vertices in " +
                      streams[i].name + ", came " + std::to_string(triangles.largest));
        }
        return;
    }
    select(buffers);
    int all = static_cast<int>(triangles.data.size() / 3);
    Instance3D::current->drawTriangles(triangles.numTriangles < 0 ? all : std::min(triangles.numTriangles, all));
}

void Drawable3D::select(const Buffers& buffers) {
    if (vertexArray_.get() && buffers == selected_) return Instance3D::current->setVertexArray(vertexArray_.get());
    if (uint32_t old = vertexArray_.take()) Instance3D::current->deleteVertexArray(old);
    selected_ = buffers;
    Instance3D::current->setVertexArray(vertexArray_.make(glGenVertexArrays));
    auto point = [](int place, const VertexBufferSet& stream, int numbers, size_t offset) {
        bool colors = !stream.bytedata.empty();
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, colors ? 4 : numbers, colors ? GL_UNSIGNED_BYTE : GL_FLOAT, colors,
                              stream.data32PerVertex * 4, reinterpret_cast<const void*>(offset));
    };
    for (int i = 0; i < streamCount; ++i) {
        if (!buffers[i]) continue;
        const VertexBufferSet& stream = *(this->*streams[i].buffer);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[i]);
        point(i, stream, stream.data32PerVertex, 0);
        if (&stream == color.get() && stream.data32PerVertex == 2) point(streamCount, stream, 1, 4);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[streamCount]);
}
