#include "scenes/Scene.h"

#include "base/text.h"
#include "Step.h"

namespace {

constexpr int tileWidth = 64, tileHeight = 32;
constexpr int rowsBelow = 3;  // where nobody goes: the buttons of the main screen lie over them
constexpr int grass = 16, water = 176, paving = 32, pavings = 12;  // numbers of tile pictures; 4 x 4 make a field
constexpr int planks[] = {202, 202, 198, 204};

// Of tiles that are partly land (L) and partly water (W) at their corners: top, right, bottom, left.
const std::map<std::string, std::array<int, 2>> shores{
    {"LWWL", {144, 148}}, {"LLWW", {145, 149}}, {"WLLW", {146, 150}}, {"WWLL", {147, 151}},
    {"LLWL", {152, 156}}, {"LLLW", {153, 157}}, {"WLLL", {154, 158}}, {"LWLL", {155, 159}},
    {"LWWW", {160, 164}}, {"WLWW", {161, 165}}, {"WWLW", {162, 166}}, {"WWWL", {163, 167}},
};

unsigned choose(Tile tile, uint32_t seed) {
    return static_cast<unsigned>((noise(static_cast<float>(tile.i), static_cast<float>(tile.j), seed) + 1) * 4096);
}
// From 0 to 1.
float chance(Tile tile, uint32_t seed) { return static_cast<float>(choose(tile, seed) % 1024) / 1024; }

Shape anyOf(const std::vector<Shape>& shapes) {
    return [shapes](Point p) {
        float nearest = 1e9f;
        for (const Shape& shape : shapes) nearest = std::min(nearest, shape(p));
        return nearest;
    };
}

// Water is too dark to be told from the ground on a small screen.
Colour lively(Colour pixel, Colour water, float x, float y) {
    float share = std::clamp((pixel[2] - pixel[0]) * 30, 0.f, 1.f);
    float wave = noise(x / 26, y / 7, 41) + .6f * noise(x / 11, y / 4, 42);
    if (water[3] > 0) return mix(pixel, water * (.75f + .5f * wave), share);
    Colour lit = pixel * Colour{1.1f, 1.5f, 1.75f, 1} + rgb(0x5AA0B8) * (.06f + .22f * std::max(0.f, wave - .55f));
    lit[3] = 1;
    return mix(pixel, lit, share);
}

}  // namespace

Scene::Scene(const Plan& plan)
    : plan_(plan),
      rows_(plan.rows + rowsBelow),
      width_(static_cast<int>(std::lround(plan.columns * cellWidth))),
      height_(static_cast<int>(std::lround(rows_ * cellHeight))) {
    std::vector<Shape> all, paved;
    for (const Plan::Way& way : plan.ways) {
        std::vector<Point> points;
        for (Point point : way.points) points.push_back(onGround(point));
        if (points.size() == 1) points.push_back(points[0]);
        all.push_back(stroke(points, way.width * static_cast<float>(cellWidth)));
        if (way.isPaved) paved.push_back(all.back());
    }
    ways_ = anyOf(all);
    paved_ = anyOf(paved);
    int across = width_ / tileWidth + 3, down = height_ / (tileHeight / 2) + 12;  // trees stand below the edge
    for (int depth = -3; depth < down; ++depth)
        for (int side = -across; side <= across; ++side)
            if ((depth + side) % 2 == 0) tiles_.push_back({(depth + side) / 2, (depth - side) / 2});
    layWater();
    for (const Plan::Place& place : plan.things) {
        Point ground = onGround({place.x, place.y});
        float room = .5f + .5f * static_cast<float>(findThing(place.thing, 0).parts.size());
        all.push_back(disc(ground, room * static_cast<float>(cellWidth)));
        Tile tile = tileAt(ground.x, ground.y / 2);
        put(place.thing, tile, choose(tile, 5));
    }
    clearings_ = anyOf(all);
    grow();
    std::sort(standing_.begin(), standing_.end(), [](const Standing& a, const Standing& b) {
        return std::tuple(a.depth, a.place.i, a.picture) < std::tuple(b.depth, b.place.i, b.picture);
    });
}

Point Scene::centre(Tile tile) const {
    return {static_cast<float>(width_ / 2 + (tile.i - tile.j) * tileWidth / 2),
            static_cast<float>((tile.i + tile.j + 1) * tileHeight / 2)};
}

Tile Scene::tileAt(double x, double y) const {
    double across = (x - width_ / 2) / (tileWidth / 2), down = y / (tileHeight / 2);
    return {static_cast<int>(std::floor((down + across) / 2)), static_cast<int>(std::floor((down - across) / 2))};
}

std::string Scene::shore(Tile tile) const {
    std::string corners;
    for (auto [i, j] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}})
        corners += isWater({tile.i + i, tile.j + j}) ? 'W' : 'L';
    return corners;
}

void Scene::layWater() {
    std::vector<Shape> lakes;
    for (const auto& lake : plan_.water) {
        std::vector<Point> points;
        for (Point point : lake) points.push_back(onGround(point));
        lakes.push_back(polygon(points));
    }
    Shape all = anyOf(lakes);
    for (Tile tile : tiles_) {
        Point top = groundOf(tile);
        top.y -= tileHeight;
        if (all(top) < 30 * noise(top.x / 120, top.y / 120, 11)) wet_.insert(tile);
    }
    for (Point start : plan_.piers) layPier(start);
    // There are no pictures for two lands that meet in one point: they part.
    for (bool isDone = false; !isDone;) {
        isDone = true;
        for (Tile tile : tiles_)
            if (std::string corners = shore(tile); corners == "LWLW" || corners == "WLWL") {
                for (auto [i, j] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}}) wet_.insert({tile.i + i, tile.j + j});
                isDone = false;
            }
    }
    for (Tile tile : tiles_)
        if (shore(tile) != "LLLL" && !piers_.contains(tile)) blocked_.insert(tile);
}

// Two planks wide, up and left from the shore, which is made straight there.
void Scene::layPier(Point start) {
    constexpr int length = 6;
    Point ground = onGround(start);
    Tile shore = tileAt(ground.x, ground.y / 2);
    while (!isWater(shore) && --shore.i > -height_) continue;
    for (int j = -1; j <= 3; ++j) {
        for (int i = -length - 1; i <= 0; ++i) wet_.insert({shore.i + i, shore.j + j});
        for (int i = 1; i <= 3; ++i) wet_.erase({shore.i + i, shore.j + j});
    }
    for (int i = 0; i < length; ++i)
        for (int j = 0; j < 2; ++j) piers_.insert({shore.i - i, shore.j + j});
    for (int j = -1; j < 3; ++j) piers_.insert({shore.i - length, shore.j + j});
}

bool Scene::isFree(Tile tile) const { return !blocked_.contains(tile) && !piers_.contains(tile); }

void Scene::put(const std::string& name, Tile place, unsigned choice) {
    Thing thing = findThing(name, choice);
    for (const Thing::Part& part : thing.parts) {
        Tile at{place.i + part.place.i, place.j + part.place.j};
        standing_.push_back({thing.isFlat ? -1000 + at.i + at.j : at.i + at.j + part.depth, at, part.picture});
    }
    if (thing.isFlat) return;
    for (int i = thing.footFrom.i; i <= thing.footTo.i; ++i)
        for (int j = thing.footFrom.j; j <= thing.footTo.j; ++j) blocked_.insert({place.i + i, place.j + j});
}

// Trees away from the ways, with room to walk between them, and plants everywhere.
void Scene::grow() {
    constexpr float treeHeight = 130;  // it hides what is behind it
    std::vector<std::string> kinds;
    for (std::string_view kind : split(plan_.trees, ' ')) kinds.emplace_back(kind);
    std::vector<Tile> thicket;  // so deep in the forest that nobody goes on
    for (Tile tile : tiles_) {
        Point ground = groundOf(tile);
        float away = clearings_(ground) / static_cast<float>(cellWidth);
        bool hasRoom = away > .8f && clearings_({ground.x, ground.y - treeHeight}) > 0 && isFree(tile);
        for (int i = -1; i <= 1; ++i)
            for (int j = -1; j <= 1; ++j) hasRoom = hasRoom && isFree({tile.i + i, tile.j + j});
        float clump = noise(ground.x / 260, ground.y / 260, 21), depth = (away - plan_.forest) / 4 + clump * .5f;
        if (away > plan_.forest + 4) thicket.push_back(tile);
        if (hasRoom && chance(tile, 22) < std::clamp(depth, 0.f, .5f)) {
            auto kind = static_cast<size_t>((noise(ground.x / 420, ground.y / 420, 23) + 1) * .999f * kinds.size() / 2);
            put(kinds[kind], tile, choose(tile, 24));
        } else if (isFree(tile) && away > .3f && chance(tile, 25) < plan_.flowers * (1 + clump)) {
            put(chance(tile, 26) < .15f ? "stone" : "plant", tile, choose(tile, 27));
        }
    }
    blocked_.insert(thicket.begin(), thicket.end());
}

int Scene::groundPicture(Tile tile) const {
    int field = (tile.j & 3) * 4 + (tile.i & 3);
    std::string corners = shore(tile);
    if (piers_.contains(tile)) {
        if (corners == "WLLW") return 194;
        if (corners == "WWWW") return planks[choose(tile, 31) % std::size(planks)];
    }
    if (corners == "WWWW") return water + field;
    if (corners != "LLLL") return shores.at(corners)[choose(tile, 32) % 2];
    bool isPaved = paved_(groundOf(tile)) < 0 && chance(tile, 33) < .92f;
    return isPaved ? paving + static_cast<int>(choose(tile, 34) % pavings) : grass + field;
}

float Scene::earth(Point ground) const {
    float ragged = 16 * noise(ground.x / 28, ground.y / 28, 51) + 7 * noise(ground.x / 9, ground.y / 9, 52);
    return std::clamp((10 - ways_(ground) + ragged) / 26, 0.f, 1.f);
}

void Scene::layTile(Picture& on, int number, Tile place) const {
    const TilePicture& tile = tilePicture(number, plan_.land.isSnowy);
    Point at = centre(place);
    on.lay(tile.picture, static_cast<int>(at.x) - tile.x, static_cast<int>(at.y) - tile.y);
}

Picture Scene::paint() const {
    const Land& land = plan_.land;
    Picture picture(width_, height_, rgb(0x1A2418));
    for (Tile tile : tiles_) layTile(picture, groundPicture(tile), tile);
    together(static_cast<size_t>(height_), [&](size_t row) {
        int y = static_cast<int>(row);
        for (int x = 0; x < width_; ++x) {
            Colour& pixel = picture.row(y)[x];
            Point ground{static_cast<float>(x), static_cast<float>(y) * 2};
            bool isLand = shore(tileAt(x, y)) == "LLLL";
            if (!isLand && !piers_.contains(tileAt(x, y))) pixel = lively(pixel, land.water, ground.x, ground.y);
            if (!isLand) continue;
            // Slow light and dark hide that the grass repeats itself.
            float light =
                .16f * noise(ground.x / 150, ground.y / 150, 61) + .09f * noise(ground.x / 50, ground.y / 50, 62);
            float grey = (pixel[0] + pixel[1] + pixel[2]) / 3;
            Colour dust = land.dust * grey;
            pixel = land.ground * (2.4f * grey) + pixel * (1 - land.ground[3]);  // with its own light and dark
            pixel = mix(pixel * (Colour{1, 1, 1, 1} + Colour{1.25f, 1, .6f, 0} * light), dust, earth(ground) * .72f);
            pixel[3] = 1;
        }
    });
    for (const Standing& thing : standing_) layTile(picture, thing.picture, thing.place);
    for (Colour& pixel : picture.pixels) pixel *= land.light;
    return picture;
}

// Nobody could reach who stands there.
static bool isEnclosed(const Grid& grid, Cell cell) {
    for (int x = cell.x - 1; x <= cell.x + 1; ++x)
        for (int y = cell.y - 1; y <= cell.y + 1; ++y)
            if (Cell{x, y} != cell && grid.isOpen({x, y})) return false;
    return true;
}

Grid Scene::grid() const {
    Grid grid{plan_.columns, rows_, plan_.columns * Grid::cellWidth, rows_ * Grid::cellHeight, {}};
    std::set<std::pair<int, int>> cells;  // also small things block the cell that they stand in
    for (Tile tile : blocked_)
        cells.emplace(static_cast<int>(std::floor(centre(tile).x / cellWidth)),
                      static_cast<int>(std::floor(centre(tile).y / cellHeight)));
    grid.flags.resize(static_cast<size_t>(plan_.columns) * static_cast<size_t>(rows_));
    together(static_cast<size_t>(plan_.columns), [&](size_t column) {
        for (int row = 0; row < rows_; ++row)
            grid.flags[grid.index({static_cast<int>(column), row})] =
                static_cast<char>(flagOf(static_cast<int>(column), row, cells));
    });
    for (int x = 0; x < grid.xLen; ++x)
        for (int y = 0; y < grid.yLen; ++y)
            if (isEnclosed(grid, {x, y})) grid.flags[grid.index({x, y})] = Grid::FLAG_CLOSE;
    return grid;
}

// The view ends with the scene: whoever went on would stand behind what lies over it. Ways lead farther out.
bool Scene::isBorder(int column, int row) const {
    constexpr int width = 4, endOfWays = 2;
    constexpr double besideWays = 2 * cellWidth;
    int away = std::min({column, row, plan_.columns - 1 - column, plan_.rows - 1 - row});
    Point ground = onGround({static_cast<float>(column) + .5f, static_cast<float>(row) + .5f});
    return away < endOfWays || (away < width && ways_(ground) > besideWays);
}

// Who stands behind something high is drawn half transparent, also where it hides only his feet: else he would seem to
// stand on a roof.
Grid::Flag Scene::flagOf(int column, int row, const std::set<std::pair<int, int>>& blockedCells) const {
    constexpr int wide = 24, high = 57, feet = 8, least = 40;
    constexpr int below = 7;  // the middle of his cell
    double x = (column + .5) * cellWidth, y = (row + .5) * cellHeight;
    Tile tile = tileAt(x, y);
    if (blocked_.contains(tile) || isBorder(column, row)) return Grid::FLAG_CLOSE;
    if (blockedCells.contains({column, row}) && !piers_.contains(tile)) return Grid::FLAG_CLOSE;
    Picture figure(wide, high);
    int left = static_cast<int>(x) - wide / 2, top = static_cast<int>(y) + below - high;
    for (const Standing& thing : standing_) {
        const TilePicture& drawn = tilePicture(thing.picture);
        Point at = centre(thing.place);
        if (drawn.picture.height <= least || (thing.depth + 1) * tileHeight / 2 <= y) continue;
        int dx = static_cast<int>(at.x) - drawn.x - left, dy = static_cast<int>(at.y) - drawn.y - top;
        if (dx < wide && dy < high && dx + drawn.picture.width > 0 && dy + drawn.picture.height > 0)
            figure.lay(drawn.picture, dx, dy);
    }
    auto isHidden = [&](int rows, int percent) {  // of so many from below
        auto hidden = std::count_if(figure.pixels.end() - rows * wide, figure.pixels.end(),
                                    [](Colour pixel) { return pixel[3] > .8f; });
        return hidden > wide * rows * percent / 100;
    };
    return isHidden(high, 35) || isHidden(feet, 80) ? Grid::FLAG_ALPHA : Grid::FLAG_WALK;
}
