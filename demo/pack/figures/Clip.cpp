#include "figures/Clip.h"

#include "base/files.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ReadObj.h"

#include <stb/stb_rect_pack.h>

#include <bit>

namespace {

constexpr int gap = 1;

bool fits(std::vector<stbrp_rect>& places, int width, int height) {
    for (int way : {STBRP_HEURISTIC_Skyline_BL_sortHeight, STBRP_HEURISTIC_Skyline_BF_sortHeight}) {
        std::vector<stbrp_node> nodes(static_cast<size_t>(width));
        stbrp_context context;
        stbrp_init_target(&context, width, height, nodes.data(), width);
        stbrp_setup_heuristic(&context, way);
        if (stbrp_pack_rects(&context, places.data(), static_cast<int>(places.size()))) return true;
    }
    return false;
}

// Where the picture shows something; never empty.
Box shownPart(const Picture& picture) {
    Box shown = picture.content();
    return shown.width ? shown : Box{picture.width / 2, picture.height / 2, 1, 1};
}

}  // namespace

// The smallest one that takes all pictures. Its sides are powers of two: panels count on it.
ClipWriter::Texture ClipWriter::makeTexture(const std::vector<const Sprite*>& sprites) {
    Texture texture;
    std::vector<stbrp_rect> places;
    for (const Sprite* sprite : sprites) {
        Box shown = shownPart(sprite->picture);
        texture.cells.push_back({sprite, shown, {}});
        places.push_back({0, shown.width + gap, shown.height + gap});
    }
    auto& [cells, width, height, bytes] = texture;
    while (!fits(places, width, height)) {
        if (width == height) width *= 2;
        else if (width > height) std::swap(width, height);
        else width = height;
    }
    Picture drawn(width, height);
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i].place = {places[i].x, places[i].y, cells[i].shown.width, cells[i].shown.height};
        drawn.lay(cells[i].sprite->picture.cut(cells[i].shown), places[i].x, places[i].y);
    }
    bytes = AlphaJpg::encode(drawn.stored(), 90);
    return texture;
}

void ClipWriter::write(const std::string& path, const Clip& clip) {
    std::vector<const Sprite*> sprites;
    std::map<const Sprite*, size_t> cellOf;
    int across = 1, down = 1;  // from the middle of the whole picture, where all sprites are put
    for (const auto& [sprite, direction] : clip.frames) {
        if (!cellOf.emplace(sprite, sprites.size()).second) continue;
        sprites.push_back(sprite);
        across = std::max({across, sprite->x, sprite->picture.width - sprite->x});
        down = std::max({down, sprite->y, sprite->picture.height - sprite->y});
    }
    auto found = textures_.find(sprites);
    if (found == textures_.end()) found = textures_.emplace(sprites, makeTexture(sprites)).first;
    const Texture& texture = found->second;

    Value names, places;
    for (size_t i = 0; i < clip.frames.size(); ++i) {
        const auto& [sprite, shown, place] = texture.cells[cellOf[clip.frames[i].sprite]];
        names.push(std::to_string(clip.frames[i].direction) + std::to_string(10000 + i).substr(1));
        for (int number :
             {place.x, place.y, place.width, place.height, across + shown.x - sprite->x, down + shown.y - sprite->y})
            places.push(number);
    }
    Value head = std::vector<Value>{0, across * 2, down * 2, texture.width, texture.height};
    writeFile(path + ".dat", writeOBJ(std::vector<Value>{head, names, places, clip.scale}));
    writeFile(path + ".wdp", texture.bytes);
}
