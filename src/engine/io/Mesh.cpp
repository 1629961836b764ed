#include "engine/io/Mesh.h"

namespace {

constexpr size_t mostVertices = 65535;

// Reads a vertex stream from a list of numbers. `width` numbers belong together, for example the 3 of a position.
struct Stream {
    const Value& numbers;
    int width;
    std::vector<float> read;

    bool has(int64_t index) const { return index >= 0 && static_cast<size_t>(index) < numbers.size() / width; }
    // Appends the numbers with this index to the stream, or zeros if the list has no such index.
    void append(int64_t index) {
        for (int64_t i = 0; i < width; ++i)
            read.push_back(has(index) ? static_cast<float>(numbers[index * width + i].d()) : 0);
    }
    void appendFirst(size_t count) {
        for (size_t i = 0; i < count; ++i) append(static_cast<int64_t>(i));
    }
    std::shared_ptr<VertexBufferSet> buffer() { return std::make_shared<VertexBufferSet>(width, std::move(read)); }
};

struct Streams {
    Stream xyz, uv, value;
    std::vector<uint16_t> indices;

    std::shared_ptr<Drawable3D> drawable() {
        if (indices.empty()) return nullptr;
        auto made = std::make_shared<Drawable3D>();
        made->xyz = xyz.buffer();
        made->uv = uv.buffer();
        made->color = value.buffer();
        made->indexBufferSet = std::make_shared<IndexBufferSet>(std::move(indices));
        return made;
    }
};

// Reads a mesh in which each corner of a triangle has separate indices for its position, its place in the texture and
// its value. If `hasValueIndex` is false, the value has the same index as the position. Each corner becomes a vertex.
std::shared_ptr<Drawable3D> readCorners(const Value& part, bool hasValueIndex) {
    Streams streams{{part["v"], 3}, {part["vt"], 2}, {part["va"], 1}};
    std::span<const Value> corners = part["f"].items();
    auto valueIndexOf = [&](const Value& corner) { return corner[hasValueIndex ? 2 : 0].i(-1); };
    for (size_t i = 0; i + 2 < corners.size() && i + 2 < mostVertices; i += 3) {
        auto triangle = corners.subspan(i, 3);
        auto hasPosition = [&](const Value& corner) { return streams.xyz.has(corner[0].i(-1)); };
        if (!std::ranges::all_of(triangle, hasPosition)) continue;
        for (const Value& corner : triangle) {
            streams.indices.push_back(static_cast<uint16_t>(streams.indices.size()));
            streams.xyz.append(corner[0].i());
            streams.uv.append(corner[1].i(-1));
            streams.value.append(valueIndexOf(corner));
        }
    }
    return streams.drawable();
}

// Reads a mesh that consists of ready vertex streams and a list of indices.
std::shared_ptr<Drawable3D> readStreams(const Value& mesh) {
    Streams streams{{mesh[0], 3}, {mesh[1], 2}, {mesh[2], 1}};
    size_t count = std::min(mesh[0].size() / 3, mostVertices);
    std::span<const Value> indices = mesh[3].items();
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        auto triangle = indices.subspan(i, 3);
        auto isValid = [&](const Value& index) { return index.i(-1) >= 0 && static_cast<size_t>(index.i()) < count; };
        if (!std::ranges::all_of(triangle, isValid)) continue;
        for (const Value& index : triangle) streams.indices.push_back(static_cast<uint16_t>(index.i()));
    }
    streams.xyz.appendFirst(count);
    streams.uv.appendFirst(count);
    streams.value.appendFirst(count);
    return streams.drawable();
}

}  // namespace

std::shared_ptr<Drawable3D> JSONModelDecoder(const Value& mesh) {
    std::string magic = mesh.s("magic");
    if (magic != "m3" && magic != "m4") return readStreams(mesh);
    std::span<const Value> parts = mesh["mesh"].items();
    return parts.empty() ? nullptr : readCorners(parts.back(), magic == "m3");  // only the last part is shown
}

Value writeMesh(std::span<const MeshVertex> corners) {
    Value positions = Value::list(), places = Value::list(), values = Value::list(), faces = Value::list();
    for (const MeshVertex& corner : corners) {
        int index = static_cast<int>(faces.size());
        for (float number : {corner.x, corner.y, corner.z}) positions.push(number);
        for (float number : {corner.u, corner.v}) places.push(number);
        values.push(corner.value);
        faces.push(std::vector<Value>{index, index});
    }
    Value part = Value::object({{"v", positions}, {"vt", places}, {"va", values}, {"f", faces}});
    return Value::object({{"magic", "m4"}, {"mesh", std::vector<Value>{part}}});
}
