#include "engine/io/Mesh.h"

namespace {

constexpr size_t mostInMesh = 65535;

// Numbers that belong together: 3 of a position, 2 of a place in the texture, 1 value.
struct Stream {
    const Value& numbers;
    int width;
    std::vector<float> read;

    bool has(int64_t index) const { return index >= 0 && static_cast<size_t>(index) < numbers.size() / width; }
    // What is missing reads as 0.
    void take(int64_t index) {
        for (int64_t i = 0; i < width; ++i)
            read.push_back(has(index) ? static_cast<float>(numbers[index * width + i].d()) : 0);
    }
    void takeAll(size_t count) {
        for (size_t i = 0; i < count; ++i) take(static_cast<int64_t>(i));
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

// Each corner becomes a vertex of its own.
std::shared_ptr<Drawable3D> readCorners(const Value& part, bool ownValues) {
    Streams streams{{part["v"], 3}, {part["vt"], 2}, {part["va"], 1}};
    std::span<const Value> corners = part["f"].items();
    auto valueOf = [&](const Value& corner) { return corner[ownValues ? 2 : 0].i(-1); };
    for (size_t i = 0; i + 2 < corners.size() && i + 2 < mostInMesh; i += 3) {
        auto triangle = corners.subspan(i, 3);
        auto isThere = [&](const Value& corner) { return streams.xyz.has(corner[0].i(-1)); };
        if (!std::ranges::all_of(triangle, isThere)) continue;
        for (const Value& corner : triangle) {
            streams.indices.push_back(static_cast<uint16_t>(streams.indices.size()));
            streams.xyz.take(corner[0].i());
            streams.uv.take(corner[1].i(-1));
            streams.value.take(valueOf(corner));
        }
    }
    return streams.drawable();
}

std::shared_ptr<Drawable3D> readStreams(const Value& mesh) {
    Streams streams{{mesh[0], 3}, {mesh[1], 2}, {mesh[2], 1}};
    size_t count = std::min(mesh[0].size() / 3, mostInMesh);
    std::span<const Value> indices = mesh[3].items();
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        auto triangle = indices.subspan(i, 3);
        auto isThere = [&](const Value& index) { return index.i(-1) >= 0 && static_cast<size_t>(index.i()) < count; };
        if (!std::ranges::all_of(triangle, isThere)) continue;
        for (const Value& index : triangle) streams.indices.push_back(static_cast<uint16_t>(index.i()));
    }
    streams.xyz.takeAll(count);
    streams.uv.takeAll(count);
    streams.value.takeAll(count);
    return streams.drawable();
}

}  // namespace

std::shared_ptr<Drawable3D> JSONModelDecoder(const Value& mesh) {
    std::string magic = mesh.s("magic");
    if (magic != "m3" && magic != "m4") return readStreams(mesh);
    std::span<const Value> parts = mesh["mesh"].items();
    return parts.empty() ? nullptr : readCorners(parts.back(), magic == "m3");  // the last one counts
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
