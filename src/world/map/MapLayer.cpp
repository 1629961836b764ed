#include "world/map/MapLayer.h"

#include "base/lists.h"
#include "engine/core/Engine3D.h"
#include "engine/core/OS.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"
#include "engine/sprites/Image3D.h"
#include "gamedata/UrlManager.h"
#include "script/session.h"
#include "velm/StageObj.h"
#include "world/events.h"
#include "world/map/MapData.h"

namespace {

constexpr double tileSize = 256 * 0.8;   // the width and height of a tile in pixels of the map
constexpr int framesToTell = 2;          // until the event sceneenter is raised
constexpr int framesToHideMosaics = 60;  // between two looks at which tiles are loaded by now

std::string tileURL(int32_t map, Cell place) {
    std::string name = "s" + std::to_string(map);
    return UrlManager::mapURL + name + "/" + name + "_" + std::to_string(place.y) + "_" + std::to_string(place.x) +
           ".atf";
}

// The numbers of columns and rows of tiles in the current scene.
Cell countTiles() {
    const Grid& grid = session<MapData>().grid();
    return {static_cast<int>(std::ceil(grid.width / tileSize)), static_cast<int>(std::ceil(grid.height / tileSize))};
}

bool isLoaded(const std::shared_ptr<TextureSet>& texture) { return texture && texture->ready(); }

Image3D& addQuad(Node3D& parent) {
    auto& quad = parent.add<Image3D>(tileSize, tileSize, 1, 1);
    quad.offsetX = quad.offsetY = 0;
    return quad;
}

}  // namespace

MapLayer::MapLayer(Layer& rootmap) : rootmap_(rootmap), mosaics_(make<Node3D>()), pictures_(make<Node3D>()) {
    rootmap.node->add(mosaics_);
    rootmap.node->add(pictures_);
    doFrameLoop(framesToHideMosaics, &MapLayer::hideMosaics);
}

MapLayer::~MapLayer() {
    mosaics_->removeSelf();
    pictures_->removeSelf();
}

void MapLayer::changeID(int32_t map, int32_t scene) {
    scene_ = scene;
    doFrameOnce(framesToTell, [this] { SendEvent(Events::sceneenter, scene_); });
    restId(map);
}

void MapLayer::restId(int32_t map) {
    map_ = map;
    update();
}

void MapLayer::setViewCenter(MapPoint view) {
    if (view.x != view_.x) vx_ = view.x > view_.x ? 1 : -1;
    if (view.y != view_.y) vy_ = view.y > view_.y ? 1 : -1;
    view_ = view;
    update();
}

void MapLayer::update() {
    rootmap_.x(view_.x);
    rootmap_.y(view_.y);
    Part visible = visiblePart();
    if (part_ != visible) {
        part_ = visible;
        changeTiles();
    }
}

// Calculates which tiles are on the screen from the position of the map.
MapLayer::Part MapLayer::visiblePart() const {
    if (!map_) return {};
    Cell count = countTiles();
    // The column or row of the first tile on the screen, and that behind the last one. `view` is one coordinate of the
    // map's corner, which is negative when the map has moved to the left or up.
    auto begin = [](double view, int count) { return std::clamp(static_cast<int>(-view / tileSize), 0, count); };
    auto end = [](double view, double screenSize, int count) {
        return std::clamp(static_cast<int>(std::ceil((screenSize - view) / tileSize)), 0, count);
    };
    return {.map = map_,
            .begin = {begin(view_.x, count.x), begin(view_.y, count.y)},
            .end = {end(view_.x, StageObj::mobileWidth, count.x), end(view_.y, StageObj::mobileHeight, count.y)},
            .vx = vx_,
            .vy = vy_};
}

bool MapLayer::Part::has(const Tile& tile) const {
    bool isInColumns = tile.place.x >= begin.x && tile.place.x < end.x;
    bool isInRows = tile.place.y >= begin.y && tile.place.y < end.y;
    return tile.map == map && isInColumns && isInRows;
}

// The position of a tile in the queue of files that are loaded; lower numbers come first. Tiles in the middle of the
// screen come before those at its edges, and all tiles come before other files, which have the number 0.
int MapLayer::Part::loadIndex(Cell place) const {
    Cell middle{(begin.x + end.x) / 2, (begin.y + end.y) / 2};
    return std::abs(middle.x - place.x) + std::abs(middle.y - place.y) - farthest();
}

// Frees the tiles that have left the screen, and shows those that have come onto it.
void MapLayer::changeTiles() {
    for (Tile& tile : tiles_)
        if (tile.map && !part_.has(tile)) {
            tile.map = 0;
            tile.picture.loadImage("");
            tile.mosaicImage.visible(false);
        }
    auto isShown = [&](Cell place) {
        return any(tiles_, [&](const Tile& tile) { return tile.map && tile.place == place; });
    };
    for (int x = part_.begin.x; x < part_.end.x; ++x)
        for (int y = part_.begin.y; y < part_.end.y; ++y)
            if (!isShown({x, y})) show({x, y});
    loadAhead();
}

// Shows the tile in this column and row, in an image that isn't used any more or in a new one.
void MapLayer::show(Cell place) {
    auto unused = std::ranges::find(tiles_, 0, &Tile::map);
    Tile& tile = unused != tiles_.end() ? *unused : tiles_.emplace_back(Tile{addQuad(*pictures_), addQuad(*mosaics_)});
    tile.map = map_;
    tile.place = place;
    for (Image3D* quad : {&tile.picture, &tile.mosaicImage}) quad->setPosition(place.x * tileSize, -place.y * tileSize);
    std::string url = tileURL(map_, place);
    bool isKeptOnDevice = !OS::isIphone;
    tile.picture.loadImage(url, part_.loadIndex(place), isKeptOnDevice);

    // Until the tile is loaded, shows its part of the small picture of the whole map.
    tile.mosaicImage.visible(!isLoaded(Engine3D::io->texture(url)));
    int beforeAllTiles = -part_.farthest() - 10;
    tile.mosaicImage.loadImage(UrlManager::getMaxmapurl(map_), beforeAllTiles);
    Cell count = countTiles();
    float width = 1.f / static_cast<float>(count.x), height = 1.f / static_cast<float>(count.y);
    tile.mosaicImage.defuv =
        Uv{width, height, static_cast<float>(place.x) * width, static_cast<float>(place.y) * height};
}

// Loads the next row and the next column of tiles on the side from which the map moves onto the screen.
void MapLayer::loadAhead() const {
    Cell count = countTiles();
    bool movesLeft = part_.vx < 0, movesUp = part_.vy < 0;
    Cell next{movesLeft ? part_.end.x : part_.begin.x - 1, movesUp ? part_.end.y : part_.begin.y - 1};
    auto load = [&](Cell place) {
        if (place.x < 0 || place.x >= count.x || place.y < 0 || place.y >= count.y) return;
        Engine3D::io->loadTexture({tileURL(map_, place), part_.loadIndex(place), !OS::isIphone}, {});
    };
    for (int x = part_.begin.x; x < part_.end.x; ++x) load({x, next.y});
    for (int y = part_.begin.y; y < part_.end.y; ++y) load({next.x, y});
    load(next);
}

void MapLayer::hideMosaics() {
    for (Tile& tile : tiles_)
        if (isLoaded(tile.picture.texture())) tile.mosaicImage.visible(false);
}
