#include "engine/io/UiPack.h"

#include "base/amf.h"
#include "base/compress.h"
#include "engine/io/ReadObj.h"

namespace {

UiPack::Atlas readAtlas(const Value& atlas) {
    if (atlas.kind() == Value::Bytes) return {atlas};
    return {{}, atlas[0].i(), atlas[1].i()};
}

Value writeAtlas(const UiPack::Atlas& atlas) {
    if (!atlas.texture.isNull()) return atlas.texture;
    return std::vector<Value>{atlas.width, atlas.height};
}

UiPack::Image readImage(const Value& image) {
    return {image.s("u"), image.i("x"), image.i("y"), image.i("w"), image.i("h"), image.i("vw"), image.i("vh")};
}

Value writeImage(const UiPack::Image& image) {
    Value value = Value::object({{"u", image.u}, {"x", image.x}, {"y", image.y}, {"w", image.w}, {"h", image.h}});
    if (image.vw && image.vh) {
        value.set("vw", image.vw);
        value.set("vh", image.vh);
    }
    return value;
}

}  // namespace

std::optional<UiPack> readUiPack(std::string_view bytes) {
    Value value = readOBJ(bytes);
    if (value[0].kind() != Value::Object || value[1].kind() != Value::Object) return {};
    UiPack pack;
    for (const auto& atlas : value[0].fields()) pack.atlases.emplace(atlas.name(), readAtlas(atlas.value));
    for (const auto& image : value[1].fields()) pack.images.emplace(image.name(), readImage(image.value));
    return pack;
}

std::string writeUiPack(const UiPack& pack) {
    Value atlases = Value::object(), images = Value::object();
    for (const auto& [name, atlas] : pack.atlases) atlases.set(name, writeAtlas(atlas));
    for (const auto& [key, image] : pack.images) images.set(key, writeImage(image));
    return writeOBJ(std::vector<Value>{atlases, images});
}

std::optional<UnpackList> readUnpackList(std::string_view text) {
    auto list = parseJson(text);
    if (!list || list->kind() != Value::Object) return {};
    UnpackList images;
    for (const auto& [key, size] : list->fields())
        images[key.s()] = {size[0].i(), size[1].i(), size[2].i(), size[3].i()};
    return images;
}

std::string writeUnpackList(const UnpackList& images) {
    Value list = Value::object();
    for (const auto& [key, image] : images)
        list.set(key, std::vector<Value>{image.w, image.h, image.textureWidth, image.textureHeight});
    return toJson(list);
}

std::optional<LayoutPack> readLayoutPack(std::string_view bytes) {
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
