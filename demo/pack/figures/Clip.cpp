#include "figures/Clip.h"

#include "base/files.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ReadObj.h"

#include <stb/stb_rect_pack.h>

namespace {

constexpr int gap = 1;  // pixels between two pictures in a texture

// Tries to arrange rectangles on an area of this size. Returns whether there was enough room, and writes the positions
// into `places`.
bool arrange(std::vector<stbrp_rect>& places, int width, int height) {
    for (int heuristic : {STBRP_HEURISTIC_Skyline_BL_sortHeight, STBRP_HEURISTIC_Skyline_BF_sortHeight}) {
        std::vector<stbrp_node> nodes(static_cast<size_t>(width));
        stbrp_context context;
        stbrp_init_target(&context, width, height, nodes.data(), width);
        stbrp_setup_heuristic(&context, heuristic);
        if (stbrp_pack_rects(&context, places.data(), static_cast<int>(places.size()))) return true;
    }
    return false;
}

// The visible part of the picture. For an empty picture it is a single pixel in the middle.
Box visiblePart(const Picture& picture) {
    Box visible = picture.visibleBox();
    return visible.width ? visible : Box{picture.width / 2, picture.height / 2, 1, 1};
}

}  // namespace

// Puts all sprites into the smallest texture that has room for them. Its sides are powers of two, which the windows of
// the client require.
ClipWriter::Texture ClipWriter::makeTexture(const std::vector<const Sprite*>& sprites) {
    Texture texture;
    std::vector<stbrp_rect> places;
    for (const Sprite* sprite : sprites) {
        Box visible = visiblePart(sprite->picture);
        texture.cells.push_back({sprite, visible, {}});
        places.push_back({0, visible.width + gap, visible.height + gap});
    }
    auto& [cells, width, height, bytes] = texture;
    // The sizes to try are 64 x 64, 128 x 64, 64 x 128, 128 x 128 and so on.
    while (!arrange(places, width, height)) {
        if (width == height) width *= 2;
        else if (width > height) std::swap(width, height);
        else width = height;
    }
    Picture image(width, height);
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i].place = {places[i].x, places[i].y, cells[i].visible.width, cells[i].visible.height};
        image.draw(cells[i].sprite->picture.cropped(cells[i].visible), places[i].x, places[i].y);
    }
    bytes = AlphaJpg::encode(image.toPixels(), 90);
    return texture;
}

void ClipWriter::write(const std::string& path, const Clip& clip) {
    std::vector<const Sprite*> sprites;      // each only once
    std::map<const Sprite*, size_t> cellOf;  // the index of each sprite in this list
    // Half the size of the area that all frames need when their anchors lie in its middle.
    int halfWidth = 1, halfHeight = 1;
    for (const auto& [sprite, direction] : clip.frames) {
        bool isNew = cellOf.emplace(sprite, sprites.size()).second;
        if (!isNew) continue;
        sprites.push_back(sprite);
        halfWidth = std::max({halfWidth, sprite->x, sprite->picture.width - sprite->x});
        halfHeight = std::max({halfHeight, sprite->y, sprite->picture.height - sprite->y});
    }
    auto found = textures_.find(sprites);
    if (found == textures_.end()) found = textures_.emplace(sprites, makeTexture(sprites)).first;
    const Texture& texture = found->second;

    // A frame's name is its direction and its number with four digits, such as "20013".
    Value names, places;
    for (size_t i = 0; i < clip.frames.size(); ++i) {
        const auto& [sprite, visible, place] = texture.cells[cellOf[clip.frames[i].sprite]];
        names.push(std::to_string(clip.frames[i].direction) + std::to_string(10000 + i).substr(1));
        int x = halfWidth + visible.x - sprite->x, y = halfHeight + visible.y - sprite->y;
        for (int number : {place.x, place.y, place.width, place.height, x, y}) places.push(number);
    }
    Value head = std::vector<Value>{0, halfWidth * 2, halfHeight * 2, texture.width, texture.height};
    writeFile(path + ".dat", writeOBJ(std::vector<Value>{head, names, places, clip.scale}));
    writeFile(path + ".wdp", texture.bytes);
}
