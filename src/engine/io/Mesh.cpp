#include "engine/io/Mesh.h"

namespace {

constexpr size_t mostVertices = 65535;

// Reads a vertex stream from a list of numbers. `width` numbers belong together, for example the 3 of a position.
struct Stream {
    const Value& numbers;
    int width;
    std::vector<float> result;

    bool has(int64_t index) const { return index >= 0 && static_cast<size_t>(index) < numbers.size() / width; }
    // Appends the numbers with this index to the stream, or zeros if the list has no such index.
    void append(int64_t index) {
        for (int64_t i = 0; i < width; ++i)
            result.push_back(has(index) ? static_cast<float>(numbers[index * width + i].d()) : 0);
    }
    void appendFirst(size_t count) {
        for (size_t i = 0; i < count; ++i) append(static_cast<int64_t>(i));
    }
    std::shared_ptr<VertexBufferSet> buffer() { return std::make_shared<VertexBufferSet>(width, std::move(result)); }
};

// All that a mesh consists of, while it is read.
struct Streams {
    Stream xyz, uv, value;
    std::vector<uint16_t> indices;

    // The finished mesh, or null if it has no triangle.
    std::shared_ptr<Drawable3D> drawable() {
        if (indices.empty()) return nullptr;
        auto mesh = std::make_shared<Drawable3D>();
        mesh->xyz = xyz.buffer();
        mesh->uv = uv.buffer();
        mesh->color = value.buffer();
        mesh->indexBufferSet = std::make_shared<IndexBufferSet>(std::move(indices));
        return mesh;
    }
};

// Reads a mesh in which each corner of a triangle has separate indices for its position, its place in the texture and
// its value. If `hasValueIndex` is false, the value has the same index as the position. Each corner becomes a vertex.
std::shared_ptr<Drawable3D> readCorners(const Value& part, bool hasValueIndex) {
    Streams streams{.xyz = {part["v"], 3}, .uv = {part["vt"], 2}, .value = {part["va"], 1}, .indices = {}};
    std::span<const Value> corners = part["f"].items();
    constexpr int missing = -1;
    // A corner is a list of up to three indices.
    auto positionIndex = [](const Value& corner) { return corner[0].i(missing); };
    auto uvIndex = [](const Value& corner) { return corner[1].i(missing); };
    auto valueIndex = [&](const Value& corner) { return corner[hasValueIndex ? 2 : 0].i(missing); };
    auto hasPosition = [&](const Value& corner) { return streams.xyz.has(positionIndex(corner)); };
    for (size_t i = 0; i + 2 < corners.size() && i + 2 < mostVertices; i += 3) {
        auto triangle = corners.subspan(i, 3);
        if (!std::ranges::all_of(triangle, hasPosition)) continue;
        for (const Value& corner : triangle) {
            streams.indices.push_back(static_cast<uint16_t>(streams.indices.size()));
            streams.xyz.append(positionIndex(corner));
            streams.uv.append(uvIndex(corner));
            streams.value.append(valueIndex(corner));
        }
    }
    return streams.drawable();
}

// Reads a mesh that consists of ready vertex streams and a list of indices.
std::shared_ptr<Drawable3D> readStreams(const Value& mesh) {
    const Value &positions = mesh[0], &places = mesh[1], &values = mesh[2];
    Streams streams{.xyz = {positions, 3}, .uv = {places, 2}, .value = {values, 1}, .indices = {}};
    size_t count = std::min(positions.size() / 3, mostVertices);
    auto isVertex = [&](const Value& index) { return index.i(-1) >= 0 && static_cast<size_t>(index.i()) < count; };
    std::span<const Value> indices = mesh[3].items();
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        auto triangle = indices.subspan(i, 3);
        if (!std::ranges::all_of(triangle, isVertex)) continue;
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
        faces.push(std::vector<Value>{index, index});  // of the position and of the place in the texture
    }
    Value part = Value::object({{"v", positions}, {"vt", places}, {"va", values}, {"f", faces}});
    return Value::object({{"magic", "m4"}, {"mesh", std::vector<Value>{part}}});
}
