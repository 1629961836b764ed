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

constexpr double slice = 256 * 0.8;  // side of a tile in pixels of the map
constexpr int framesToTell = 2, framesToSweep = 60;

std::string tileURL(int32_t map, Cell place) {
    std::string name = "s" + std::to_string(map);
    return UrlManager::mapURL + name + "/" + name + "_" + std::to_string(place.y) + "_" + std::to_string(place.x) +
           ".atf";
}

// How many tiles a map has.
Cell countTiles() {
    const Grid& grid = session<MapData>().grid();
    return {static_cast<int>(std::ceil(grid.width / slice)), static_cast<int>(std::ceil(grid.height / slice))};
}

bool isThere(const std::shared_ptr<TextureSet>& texture) { return texture && texture->ready(); }

Image3D& addQuad(Node3D& parent) {
    auto& quad = parent.add<Image3D>(slice, slice, 1, 1);
    quad.offsetX = quad.offsetY = 0;
    return quad;
}

}  // namespace

MapLayer::MapLayer(Layer& rootmap) : rootmap_(rootmap), mosaics_(make<Node3D>()), pictures_(make<Node3D>()) {
    rootmap.node->add(mosaics_);
    rootmap.node->add(pictures_);
    doFrameLoop(framesToSweep, &MapLayer::sweepMosaics);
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
    Part now = seen();
    if (part_ != now) {
        part_ = now;
        changeTiles();
    }
}

MapLayer::Part MapLayer::seen() const {
    if (!map_) return {};
    Cell count = countTiles();
    auto begin = [](double view, int count) { return std::clamp(static_cast<int>(-view / slice), 0, count); };
    auto end = [](double view, double size, int count) {
        return std::clamp(static_cast<int>(std::ceil((size - view) / slice)), 0, count);
    };
    return {.map = map_,
            .begin = {begin(view_.x, count.x), begin(view_.y, count.y)},
            .end = {end(view_.x, StageObj::mobileWidth, count.x), end(view_.y, StageObj::mobileHeight, count.y)},
            .vx = vx_,
            .vy = vy_};
}

bool MapLayer::Part::has(const Tile& tile) const {
    return tile.map == map && tile.place.x >= begin.x && tile.place.x < end.x && tile.place.y >= begin.y &&
           tile.place.y < end.y;
}

// The nearer to the middle, the sooner, and all of them before whatever else is waiting.
int MapLayer::Part::loadIndex(Cell place) const {
    return std::abs((begin.x + end.x) / 2 - place.x) + std::abs((begin.y + end.y) / 2 - place.y) - farthest();
}

void MapLayer::changeTiles() {
    for (Tile& tile : tiles_)
        if (tile.map && !part_.has(tile)) {
            tile.map = 0;
            tile.picture.loadImage("");
            tile.mosaicImage.visible(false);
        }
    for (int x = part_.begin.x; x < part_.end.x; ++x)
        for (int y = part_.begin.y; y < part_.end.y; ++y)
            if (!any(tiles_, [&](const Tile& tile) { return tile.map && tile.place == Cell{x, y}; })) show({x, y});
    loadAhead();
}

void MapLayer::show(Cell place) {
    auto free = std::ranges::find(tiles_, 0, &Tile::map);
    Tile& tile = free != tiles_.end() ? *free : tiles_.emplace_back(Tile{addQuad(*pictures_), addQuad(*mosaics_)});
    tile.map = map_;
    tile.place = place;
    for (Image3D* quad : {&tile.picture, &tile.mosaicImage}) quad->setPosition(place.x * slice, -place.y * slice);
    std::string url = tileURL(map_, place);
    tile.picture.loadImage(url, part_.loadIndex(place), !OS::isIphone);
    tile.mosaicImage.visible(!isThere(Engine3D::io->texture(url)));
    tile.mosaicImage.loadImage(UrlManager::getMaxmapurl(map_), -part_.farthest() - 10);

    Cell count = countTiles();
    float width = 1.f / static_cast<float>(count.x), height = 1.f / static_cast<float>(count.y);
    tile.mosaicImage.defuv =
        Uv{width, height, static_cast<float>(place.x) * width, static_cast<float>(place.y) * height};
}

// The next row and column on the side from which they will come.
void MapLayer::loadAhead() const {
    Cell count = countTiles();
    Cell next{part_.vx < 0 ? part_.end.x : part_.begin.x - 1, part_.vy < 0 ? part_.end.y : part_.begin.y - 1};
    auto load = [&](Cell place) {
        if (place.x < 0 || place.x >= count.x || place.y < 0 || place.y >= count.y) return;
        Engine3D::io->loadTexture({tileURL(map_, place), part_.loadIndex(place), !OS::isIphone}, {});
    };
    for (int x = part_.begin.x; x < part_.end.x; ++x) load({x, next.y});
    for (int y = part_.begin.y; y < part_.end.y; ++y) load({next.x, y});
    load(next);
}

void MapLayer::sweepMosaics() {
    for (Tile& tile : tiles_)
        if (isThere(tile.picture.texture())) tile.mosaicImage.visible(false);
}
