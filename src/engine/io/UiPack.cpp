/*
 * Converts the packs of the interface between their stored form and maps in memory, with a writer
 * for each reader. Picture packs go through readOBJ() and writeOBJ(), the list of separate
 * pictures is JSON, and layouts are AMF compressed with zlib. The readers return nothing if an
 * outer container has the wrong kind, but they don't reject a pack because of a single entry.
 */
#include "engine/io/UiPack.h"

#include "base/amf.h"
#include "base/compress.h"
#include "engine/io/ReadObj.h"

namespace {

UiPack::Atlas readAtlas(const Value& atlas) {
    // The kind of the value decides: bytes are the texture itself, anything else is read as width
    // and height, such as [1024, 512].
    bool isInPack = atlas.kind() == Value::Bytes;
    if (isInPack) return {.texture = atlas};
    return {.texture = {}, .width = atlas[0].i(), .height = atlas[1].i()};
}

Value writeAtlas(const UiPack::Atlas& atlas) {
    // The texture wins over the size, so the width and height of an atlas inside the pack aren't
    // stored.
    if (!atlas.texture.isNull()) return atlas.texture;
    return std::vector<Value>{atlas.width, atlas.height};
}

UiPack::Image readImage(const Value& image) {
    return {.u = image.s("u"),
            .x = image.i("x"),
            .y = image.i("y"),
            .w = image.i("w"),
            .h = image.i("h"),
            .vw = image.i("vw"),
            .vh = image.i("vh")};
}

Value writeImage(const UiPack::Image& image) {
    Value value = Value::object({{"u", image.u}, {"x", image.x}, {"y", image.y}, {"w", image.w}, {"h", image.h}});
    // Both have to be set: with vw = 80 and vh = 0 neither is written.
    bool isDrawnInOtherSize = image.vw && image.vh;
    if (isDrawnInOtherSize) {
        value.set("vw", image.vw);
        value.set("vh", image.vh);
    }
    return value;
}

}  // namespace

std::optional<UiPack> readUiPack(std::string_view bytes) {
    Value value = readOBJ(bytes);
    const Value &atlases = value[0], &images = value[1];
    if (atlases.kind() != Value::Object || images.kind() != Value::Object) return {};
    UiPack pack;
    for (const auto& atlas : atlases.fields()) pack.atlases.emplace(atlas.name(), readAtlas(atlas.value));
    for (const auto& image : images.fields()) pack.images.emplace(image.name(), readImage(image.value));
    return pack;
}

std::string writeUiPack(const UiPack& pack) {
    Value atlases = Value::object(), images = Value::object();
    for (const auto& [name, atlas] : pack.atlases) atlases.set(name, writeAtlas(atlas));
    for (const auto& [key, image] : pack.images) images.set(key, writeImage(image));
    // The order matters, as readUiPack() finds the atlases at 0 and the images at 1. A list also
    // rules out the plain form, which needs an object.
    return writeOBJ(std::vector<Value>{atlases, images});
}

std::optional<UnpackList> readUnpackList(std::string_view text) {
    auto list = parseJson(text);
    if (!list || list->kind() != Value::Object) return {};
    UnpackList images;
    // Four numbers in fixed order: [60, 40, 64, 64] is a 60 by 40 picture in a 64 by 64 texture.
    for (const auto& [key, size] : list->fields())
        images[key.s()] = {
            .w = size[0].i(), .h = size[1].i(), .textureWidth = size[2].i(), .textureHeight = size[3].i()};
    return images;
}

std::string writeUnpackList(const UnpackList& images) {
    Value list = Value::object();
    for (const auto& [key, image] : images)
        list.set(key, std::vector<Value>{image.w, image.h, image.textureWidth, image.textureHeight});
    return toJson(list);
}

std::optional<LayoutPack> readLayoutPack(std::string_view bytes) {
    // Bytes that can't be inflated are tried as AMF directly, so an uncompressed pack is accepted
    // as well.
    auto inflated = inflate(bytes, Deflate::Zlib);
    auto value = readAmf(inflated ? *inflated : bytes);
    if (!value || value->kind() != Value::Object) return {};
    LayoutPack layouts;
    for (const auto& [path, document] : value->fields()) layouts[path.s()] = document.s();
    return layouts;
}

std::string writeLayoutPack(const LayoutPack& layouts) {
    Value value = Value::object();
    for (const auto& [path, document] : layouts) value.set(path, document);
    return deflate(writeAmf(value), Deflate::Zlib);
}
